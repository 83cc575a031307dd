using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>A whole round of the real game, played only with keys, with a check of each screen.</summary>
public class DesktopWindowTests : SavedDig
{
    const float SmallestText = 48, SmallestButton = 130;

    [Theory]
    [InlineData(1280, 720)]
    [InlineData(1024, 768)]
    [InlineData(2560, 1080)]
    public void A_round_is_played_by_keys_and_every_screen_fits_the_window(int width, int height)
    {
        consent = null;
        Start();
        game.ResizeWindow(width, height);
        Meet("AcceptAll", "DenyAll", "Customize");
        Tap("H");   // the HUD is behind the dialog
        Tap("Y");
        Assert.Null(Shown("AcceptAll"));

        DigForOre();
        Meet("GoHome", "BombButton", "Inventory");
        AssertMiddleIsFree();
        var fire = BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<DS_PlayerBlastrix>();
        var mode = fire.ExplodeInputState;
        Tap("F");
        Assert.NotEqual(mode, fire.ExplodeInputState);

        foreach (var closingKey in new[] { "Escape", "Tab" })
        {
            Tap("Tab");
            Meet("Close");
            AssertMiddleIsFree();
            Tap(closingKey);
            Assert.Null(Shown("Close"));
        }

        Tap("H");
        Meet("Sell");
        Tap("Enter");
        Assert.Equal(0, Haul.TotalItemCount);
        Assert.True(Coins > 0);

        Meet("Dig");
        Assert.Equal(BlastrixGameState.Base, BrixGameStateProvider.GameState);
        Tap("Space");
        Assert.True(game.Until(() => BrixGameStateProvider.IsPlayerReleased));
    }

    void Tap(string key)
    {
        PlayScript.Parse("tap " + key).Start();
        game.Seconds(0.8f);
    }

    /// <summary>Waits for the screen with these buttons, and checks that they can be clicked and that its texts are readable.</summary>
    void Meet(params string[] buttons)
    {
        Assert.True(game.Until(() => Shown(buttons[0]) is not null, 15), $"{buttons[0]} never shows.");
        game.Seconds(3);
        foreach (var name in buttons)
        {
            var button = Shown(name)!;
            var area = AreaOf(button);
            Assert.True(Math.Min(area.Width, area.Height) >= SmallestButton, $"{name} is too small.");
            Assert.True(IsOnScreen(area), $"{name} leaves the window.");
            Assert.Same(button, Pointers.HitTest(area.Center)?.GetComponentInParent<Button>());
            if (button.Key != Key.None) Assert.True(button.KeyCap?.IsActiveAndEnabled, $"{name} does not show its key.");
        }
        foreach (var label in Objects.FindAll<Label>()
            .Where(label => label.Text != "" && Canvas.Above(label.transform) is { IsInWorld: false }
                && Array.TrueForAll(label.GetComponentsInParent<CanvasGroup>(), group => group.Alpha > 0)))
        {
            Assert.True(label.FontSize * label.Rect.WorldScale.X >= SmallestText - 0.1f, $"\"{label.Text}\" is too small to read.");
            Assert.True(IsOnScreen(AreaOf(label)), $"\"{label.Text}\" leaves the window.");
        }
    }

    static void AssertMiddleIsFree()
    {
        for (var x = -1000; x <= 1000; x += 100)
            for (var y = -200; y <= 800; y += 100)
                Assert.True(Pointers.HitTest(Screen.Center + new Vector2(x, y))?.name is "PlayArea" or "Beside"); // beside the bag
    }

    static Rect AreaOf(Component widget) => ((RectTransform)widget.transform).RectIn(null);
    static bool IsOnScreen(Rect area) => area.X >= 0 && area.Y >= 0 && area.Max.X <= Screen.Width && area.Max.Y <= Screen.Height;
}
