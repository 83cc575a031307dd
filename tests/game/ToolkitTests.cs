using System.Reflection;
using System.Text.Json;
using System.Text.RegularExpressions;
using Engine;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;

namespace Blastrix.Tests;

/// <summary>The mark <c>[Toolkit]</c> tells apart what the game uses and what only waits for new content.</summary>
public partial class ToolkitTests
{
    static readonly string repository = Path.Combine(Folders.Content, "..");
    static readonly JsonDocumentOptions lenient = new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };

    [Fact]
    public void Classes_that_nothing_uses_have_the_toolkit_mark_and_no_others()
    {
        var reached = Reached(["InitializeReferences", "SingletonSetup", "P_Main"]);
        string[] wrong =
        [
            .. from type in typeof(DS_MapLoad).Assembly.GetTypes().Concat(typeof(DataSet).Assembly.GetTypes())
               where type is { IsClass: true, IsAbstract: false, IsNested: false }
                   && (type.BaseType != typeof(object) || type.GetInterfaces().Length > 0)
               let name = type.Name.Split('`')[0]
               where !type.IsSubclassOf(typeof(Attribute)) && !name.StartsWith('<') // private to its file
               let isMarked = type.GetCustomAttribute<ToolkitAttribute>() is not null
               where isMarked == reached.Contains(name)
               orderby isMarked, name
               select isMarked ? $"{name} is in use: remove its mark [Toolkit]."
                   : $"{name} is used by nothing: use it, or mark it [Toolkit].",
        ];
        Assert.True(wrong.Length == 0, string.Join('\n', wrong));
    }

    /// <summary>
    /// Follows names through content and code: a type or asset is reached when something reached names it. This reads text only, so
    /// "reached" doesn't prove that a player meets the class.
    /// </summary>
    static HashSet<string> Reached(IEnumerable<string> roots)
    {
        var uses = new Dictionary<string, HashSet<string>>();
        // The parent of each asset, and the lists that it registers itself in, which assets that extend it inherit.
        var registrations = new Dictionary<string, (string Parent, string[]? Lists)>();
        var (reached, waiting) = (new HashSet<string>(), new Stack<string>(roots));
        foreach (var path in FilesIn("content", "*.json")) ReadContent(path);
        foreach (var tree in FilesIn("game", "*.cs").Concat(FilesIn("framework", "*.cs")).AsParallel().Select(Parse)) ReadCode(tree);
        foreach (var tree in FilesIn("desktop", "*.cs").Select(Parse))
            foreach (var name in NamesIn(tree.GetRoot())) waiting.Push(name);
        foreach (var asset in registrations.Keys)
            foreach (var list in ListsOf(asset)) Use(list, [asset]);

        while (waiting.TryPop(out var name))
            if (reached.Add(name) && uses.TryGetValue(name, out var used))
                foreach (var next in used) waiting.Push(next);
        return reached;

        void Use(string user, IEnumerable<string> used)
        {
            if (!uses.TryGetValue(user, out var known)) uses[user] = known = [];
            known.UnionWith(used);
        }

        string[] ListsOf(string asset) => registrations.TryGetValue(asset, out var own) ? own.Lists ?? ListsOf(own.Parent) : [];

        void ReadContent(string path)
        {
            var name = Path.GetFileNameWithoutExtension(path);
            using var file = JsonDocument.Parse(File.ReadAllText(path), lenient);
            // Connecting a signal does not count as a use.
            if (file.RootElement is not { ValueKind: JsonValueKind.Object } root || root.TryGetProperty("signals", out _)) return;
            if (name == "Joins" || Path.GetFileName(Path.GetDirectoryName(path)) == "scenes") waiting.Push(name);

            if (root.TryGetProperty("defaults", out var defaults))
                foreach (var field in defaults.EnumerateObject()) Use(field.Name.Split('.')[0], WordsIn(field.Value));
            else if (root.TryGetProperty("list", out var list) && root.TryGetProperty("assets", out var assets))
                foreach (var asset in assets.EnumerateArray().Where(asset => asset.ValueKind == JsonValueKind.Object))
                {
                    var assetName = asset.TryGetProperty("name", out var given) ? given.GetString()! : name;
                    ReadAsset(assetName, asset);
                    Use(assetName, [list.GetString()!]);
                    Use($"{list.GetString()}Loaded", [assetName]);
                    Use(name, [assetName]);
                }
            else ReadAsset(name, root);
        }

        void ReadAsset(string name, JsonElement asset)
        {
            Use(name, WordsIn(asset));
            var parent = asset.TryGetProperty("extends", out var extended) ? extended.ToString() : "";
            registrations[name] = (parent, asset.TryGetProperty("lists", out var lists) ? [.. WordsIn(lists)] : null);
        }

        void ReadCode(SyntaxTree tree)
        {
            foreach (var type in tree.GetRoot().DescendantNodes().OfType<BaseTypeDeclarationSyntax>())
            {
                var name = type.Identifier.ValueText;
                Use(name, NamesIn(type));
                foreach (var method in type.DescendantNodes().OfType<MethodDeclarationSyntax>())
                    if (method.Parent is ExtensionBlockDeclarationSyntax
                        || method.ParameterList.Parameters is [var first, ..] && first.Modifiers.Any(SyntaxKind.ThisKeyword))
                        Use(method.Identifier.ValueText, [name]);
                // The loader calls every asset of such a class.
                if (type.BaseList?.Types.Any(parent => parent.Type.ToString() == nameof(ILoaded)) != true) continue;
                waiting.Push(name);
                waiting.Push($"{name}Loaded");
            }
        }
    }

    static IEnumerable<string> FilesIn(string folder, string pattern) =>
        Directory.EnumerateFiles(Path.Combine(repository, folder), pattern, SearchOption.AllDirectories)
            .Where(path => !path.Contains($"{Path.DirectorySeparatorChar}obj{Path.DirectorySeparatorChar}"));

    static SyntaxTree Parse(string path) => CSharpSyntaxTree.ParseText(File.ReadAllText(path), path: path);

    static IEnumerable<string> NamesIn(SyntaxNode node) =>
        node.DescendantTokens().SelectMany(IEnumerable<string> (token) => token.Kind() switch
        {
            SyntaxKind.IdentifierToken => [token.ValueText],
            SyntaxKind.StringLiteralToken or SyntaxKind.InterpolatedStringTextToken => WordsIn(token.ValueText),
            _ => [],
        });

    static IEnumerable<string> WordsIn(JsonElement element) => WordsIn(element.GetRawText());
    static IEnumerable<string> WordsIn(string text) => Word().Matches(text).Select(word => word.Value);

    [GeneratedRegex(@"[A-Za-z_]\w+")]
    private static partial Regex Word();
}
