/*
 * Enforces the layering of the game's source folders by reading the code with Roslyn. The syntax
 * trees are parsed and compiled in memory, and Faults compares the tier of each file with the
 * tiers of the types it uses. Names are first filtered by their text and only then resolved, as
 * resolving is the slow part. One test runs this over the real game folder, the other over small
 * samples that show what counts as a fault.
 */
using Engine;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;

namespace Blastrix.Tests;

/// <summary>Code in a folder of <c>game/</c> may only use its own tier and lower ones.</summary>
public class TierTests
{
    /// <summary>Starts with tier 1.</summary>
    static readonly string[][] tiers =
    [
        ["core", "items", "maps", "media"],
        ["terrain", "resources", "unit", "bombs"],
        ["states", "hud", "abilities", "enemies", "progression", "rewards", "missions", "monetization"],
        ["story", "tutorials", "minigames", "spin", "social", "analytics", "startup", "devtools", "account"],
    ];

    /// <summary>
    /// The runtime's managed libraries, the engine and the assembly of Actor. Native libraries have
    /// no metadata and can't be referenced. A name that can't be resolved is passed over, so a
    /// library missing here could hide faults.
    /// </summary>
    static readonly MetadataReference[] libraries =
    [
        .. Directory.GetFiles(Path.GetDirectoryName(typeof(object).Assembly.Location)!, "System.*.dll")
            .Where(path => !path.EndsWith(".Native.dll", StringComparison.Ordinal))
            .Concat([typeof(Component).Assembly.Location, typeof(Actor).Assembly.Location])
            .Select(path => MetadataReference.CreateFromFile(path)),
    ];

    [Fact]
    public void No_folder_uses_a_higher_tier()
    {
        var game = Path.Combine(Folders.Content, "..", "game");
        // Paths are made relative and get forward slashes, because FolderOf takes the part before
        // the first "/" as the folder. Build output in bin and obj is left out.
        var files = Directory.GetFiles(game, "*.cs", SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(game, file).Replace('\\', '/'))
            .Where(path => FolderOf(path) is not ("bin" or "obj"));
        SyntaxTree[] trees = [.. files.AsParallel().Select(path => Parse(path, File.ReadAllText(Path.Combine(game, path))))];
        // Guards against an empty success: if the files of the top tier were not found, there
        // would be no faults to report either.
        Assert.Contains(trees, tree => TierOf(tree) == tiers.Length);

        var faults = Faults(trees);
        Assert.True(faults.Count == 0, $"""
            {string.Join('\n', faults)}
            Move the data set or interface that the lower tier needs down, or the code that uses it up. TierTests lists the tiers.
            """);
    }

    [Theory]
    [InlineData("unit", "class A { Tale? tale; }", "game/unit/A.cs(2): uses Tale of story (tier 4) from tier 2")]
    [InlineData("hud", "class A : List<Tale.Page>;", "game/hud/A.cs(2): uses Tale of story (tier 4) from tier 3")]
    [InlineData("core", "[Told] class A;", "game/core/A.cs(2): uses ToldAttribute of story (tier 4) from tier 1")]
    [InlineData("core", "class A { void Go() => 5.Tell(); }", "game/core/A.cs(2): uses Telling of story (tier 4) from tier 1")]
    [InlineData("core", "class A { int Tale; int Tell() => Tale + Tell(); } // Tale", null)] // only the names are the same
    [InlineData("spin", "class A { Tale? tale; }", null)]
    [InlineData("misc", "class A;", "game/misc/A.cs(1): is not in the folder of any tier")]
    public void A_fault_is_reported_with_file_line_and_type(string folder, string code, string? expected)
    {
        var story = Parse("story/Tale.cs", """
            namespace Game;
            class Tale { public class Page; }
            class ToldAttribute : Attribute;
            static class Telling { public static void Tell(this int times) { } }
            """);
        // SingleOrDefault gives null when there is no fault and throws when there are several, so
        // a sample must cause one message at most.
        Assert.Equal(expected, Faults([story, Parse($"{folder}/A.cs", $"namespace Game;\n{code}")]).SingleOrDefault());
    }

    static SyntaxTree Parse(string path, string code) => CSharpSyntaxTree.ParseText(code, path: path);

    /// <summary>Resolving all names would be slow, so only those that a higher tier declares are checked.</summary>
    static List<string> Faults(SyntaxTree[] trees)
    {
        // Maps a name to the tiers of the files that declare it. Asking for an unknown name gives
        // an empty sequence, so the filter below needs no check for that.
        var declared = trees.SelectMany(tree => NamesDeclaredIn(tree).Select(name => (name, tier: TierOf(tree))))
            .ToLookup(d => d.name, d => d.tier);
        var compilation = Compile(trees);
        List<string> faults = [];
        // GlobalUsings.cs lies in no folder and would count as outside the tiers. It is skipped
        // here but stays in the compilation, as the other files need its usings.
        foreach (var tree in trees.Where(tree => tree.FilePath != "GlobalUsings.cs").OrderBy(tree => tree.FilePath, StringComparer.Ordinal))
        {
            var tier = TierOf(tree);
            if (tier == 0)
            {
                faults.Add($"game/{tree.FilePath}(1): is not in the folder of any tier");
                continue;
            }
            var model = compilation.GetSemanticModel(tree);
            // Visits the names that are used, also the parts of a qualified name. The name in a
            // declaration is a mere token and isn't visited.
            foreach (var name in tree.GetRoot().DescendantNodes().OfType<SimpleNameSyntax>())
            {
                // The cheap test by text. Nested types are not in the lookup, so in Tale.Page only
                // Tale passes.
                if (!declared[name.Identifier.ValueText].Any(other => other > tier)) continue;
                // Namespaces and unresolved names have no type and are skipped.
                if (OuterTypeOf(model.GetSymbolInfo(name)) is not { } type) continue;
                // A partial type can have several places, and the highest tier among them counts.
                // Types from libraries have no syntax tree, so home is null. A field of class A
                // named Tale passes the text filter, but its outer type A is in the file's own
                // tier, so it is no fault.
                if (type.Locations.Select(place => place.SourceTree).OfType<SyntaxTree>().MaxBy(TierOf) is not { } home
                    || TierOf(home) <= tier) continue;
                // Roslyn counts lines from 0.
                var line = name.GetLocation().GetLineSpan().StartLinePosition.Line + 1;
                faults.Add(
                    $"game/{tree.FilePath}({line}): uses {type.Name} of {FolderOf(home.FilePath)} (tier {TierOf(home)}) from tier {tier}");
            }
        }
        // Several uses of a type on one line give the same message, which is kept once.
        return [.. faults.Distinct()];
    }

    /// <summary>
    /// Returns the names by which other files can use a file's code: its types, and extension methods, which are used without their type.
    /// </summary>
    static IEnumerable<string> NamesDeclaredIn(SyntaxTree tree) =>
        tree.GetRoot().DescendantNodes(node => node is CompilationUnitSyntax or BaseNamespaceDeclarationSyntax or TypeDeclarationSyntax)
            .SelectMany(IEnumerable<string> (node) => node switch
            {
                BaseTypeDeclarationSyntax { Parent: not TypeDeclarationSyntax, Identifier.ValueText: var name } =>
                    [name, name.Replace("Attribute", "")],
                DelegateDeclarationSyntax { Parent: not TypeDeclarationSyntax } callback => [callback.Identifier.ValueText],
                MethodDeclarationSyntax method when IsExtension(method) => [method.Identifier.ValueText],
                PropertyDeclarationSyntax { Parent: ExtensionBlockDeclarationSyntax } property => [property.Identifier.ValueText],
                _ => [],
            });

    /// <summary>
    /// Recognises both forms: a member of an extension block, and a static method whose first
    /// parameter has "this".
    /// </summary>
    static bool IsExtension(MethodDeclarationSyntax method) =>
        method.Parent is ExtensionBlockDeclarationSyntax
        || method.ParameterList.Parameters is [var first, ..] && first.Modifiers.Any(SyntaxKind.ThisKeyword);

    /// <summary>
    /// The result only serves to resolve names and is never emitted, so compile errors don't stop
    /// the test.
    /// </summary>
    static CSharpCompilation Compile(SyntaxTree[] trees)
    {
        // The game's files rely on implicit usings, which the build normally adds. Without this
        // extra tree many names would stay unresolved.
        var implicitUsings = Parse("", "global using System; global using System.Collections.Generic; global using System.IO; "
            + "global using System.Linq; global using System.Threading; global using System.Threading.Tasks;");
        return CSharpCompilation.Create("Game", [.. trees, implicitUsings], libraries);
    }

    static INamedTypeSymbol? OuterTypeOf(SymbolInfo info)
    {
        // When a name can't be bound clearly, as with a call whose arguments don't fit, the first
        // candidate still shows which type is meant.
        var symbol = info.Symbol ?? info.CandidateSymbols.FirstOrDefault();
        while (symbol?.ContainingType is { } outer) symbol = outer;
        return symbol as INamedTypeSymbol;
    }

    /// <summary>Returns 0 for a file outside the tiers.</summary>
    static int TierOf(SyntaxTree tree) => Array.FindIndex(tiers, folders => folders.Contains(FolderOf(tree.FilePath))) + 1;

    /// <summary>
    /// For a file directly in the game folder this is the file's own name, which is in no tier.
    /// </summary>
    static string FolderOf(string path) => path.Split('/')[0];
}
