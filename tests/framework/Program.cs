using Norvane.Tests;
using Xunit.Runner.InProc.SystemConsole;

// Tests that need a process that they can kill start this program again.
return args is ["write-saves", var folder, var how] ? SaveWriter.Run(folder, how) : await ConsoleRunner.Run(args);
