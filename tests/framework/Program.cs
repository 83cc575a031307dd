using Norvane.Tests;

// Where a test needs a process that dies, it starts this assembly as a program.
return args is ["write-saves", var folder, var how] ? SaveWriter.Run(folder, how) : 1;
