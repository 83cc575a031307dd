using System.Reflection;
using Blastrix.Desktop;
using Engine;

Options options;
PlayScript? script;
try
{
    options = Options.Parse(args);
    script = options.Script is null ? null : PlayScript.Parse(File.ReadAllText(options.Script) + "\nquit");
}
catch (Exception error) when (error is FormatException or IOException)
{
    Console.Error.WriteLine($"{error.Message}\n{Options.Usage}");
    return 2;
}

using var window = new WindowHost("Blastrix", options.Size.Width, options.Size.Height, script);
if (options.Saves is not null) Folders.Persistent = Directory.CreateDirectory(options.Saves).FullName;

try { Content.Load(Folders.Content, Assembly.Load("Norvane"), Assembly.Load("Blastrix")); }
catch (BrokenContentException broken)
{
    Console.Error.WriteLine(broken.Message);
    return 1;
}
_ = Scenes.Load(options.Scene);
window.Run();
return script is not null && Log.ErrorCount > 0 ? 1 : 0;
