using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>A player who presses keys and buttons at random.</summary>
sealed class RandomInput(int seed)
{
    static readonly Key[] keys =
    [
        Key.W, Key.A, Key.S, Key.D, Key.Space, Key.Space, Key.Enter, Key.Escape, Key.Tab, Key.F, Key.H, Key.U, Key.X, Key.C, Key.R, Key.J,
        Key.M, Key.Digit1, Key.Digit2,
    ];

    readonly Random dice = new(seed);

    /// <summary>Ends with all keys released and Escape pressed twice, as anyone would who has lost their way.</summary>
    public void Fumble(HeadlessHost game, int times)
    {
        for (var i = 0; i < times; i++)
        {
            if (dice.Next(3) > 0) Devices.Set(keys[dice.Next(keys.Length)], dice.Next(3) > 0);
            else Click();
            game.Frames(dice.Next(1, 16));
        }
        foreach (var key in keys) Devices.Set(key, false);
        for (var i = 0; i < 2; i++)
        {
            Devices.Set(Key.Escape, true);
            Devices.Set(Key.Escape, false);
            game.Seconds(0.5f);
        }
    }

    // Mostly on buttons, but not on the one that ends the program.
    void Click()
    {
        var buttons = Objects.FindAll<Button>().FindAll(button => !button.name.Contains("Quit"));
        Devices.Move(buttons.Count > 0 && dice.Next(3) > 0
            ? OnScreen.CenterOf(buttons[dice.Next(buttons.Count)].transform)
            : new Vector2(dice.NextSingle(), dice.NextSingle()) * Screen.Size);
        Devices.Set(MouseButton.Left, true);
        Devices.Set(MouseButton.Left, false);
    }
}
