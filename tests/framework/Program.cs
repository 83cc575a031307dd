using Norvane.Tests;

// Tests that need a process that they can kill start this assembly as a program.
return args is ["write-saves", var folder, var how] ? SaveWriter.Run(folder, how) : 1;
