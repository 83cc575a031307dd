using Blastrix.Server;

return await Commands.Run(args);
