using Engine;

namespace Blastrix.Tests;

/// <summary>The real content of the game, for tests that need a part of it and not the whole start.</summary>
static class GameContent
{
    /// <summary>Further content stands beside that of the game, or in place of a file of the same path.</summary>
    public static void Load(params ContentFile[] more)
    {
        var own = Directory.GetFiles(Folders.Content, "*", SearchOption.AllDirectories)
            .Select(file => new ContentFile(Path.GetRelativePath(Folders.Content, file).Replace('\\', '/'), file));
        Content.Load(more.UnionBy(own, file => file.Path), typeof(Actor).Assembly, typeof(DS_MapLoad).Assembly, typeof(GameContent).Assembly);
    }
}
