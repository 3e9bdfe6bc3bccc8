return 'Nothing new'
