/*
 * Checks the overlay that dims the screen and points a hand and a caption at a target. The
 * constructor starts the game, plays up to the Release state, takes the overlay's dataset from the
 * one panel control and adds an icon to the canvas as a target. Tests then ask
 * FocusRequestProvider for a focus directly or through Play scripts, and read the result from
 * overlay and ended.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The focus overlay of the real level.</summary>
public class FocusTests : GameStart
{
    readonly List<string> ended = [];
    readonly DS_FocusTutorialPanel overlay;
    readonly Transform target;

    public FocusTests()
    {
        Start();
        Play("state Release");
        overlay = Objects.FindAll<State_FocusPanelControl>().Single().Actor.GetDataSet<DS_FocusTutorialPanel>();
        target = Objects.Clone(Assets.Find<SceneObject>("UiIcon")!, GlobalDataSets.GetDataSet<DS_Canvas>().CanvasRect).transform;
    }

    /// <summary>
    /// Combining the delegates runs the record first and then the optional action; a null action
    /// leaves just the record. The caption thus doubles as the name by which a finished focus is
    /// found in ended.
    /// </summary>
    FocusPanelRequestArgs Focus(string caption, Action? then = null) =>
        new(target, new(200), (() => ended.Add(caption)) + then, text: caption, textOffset: 10);

    /// <summary>
    /// Positions are fractions of the screen. The caption goes to the side with more room: right of
    /// a target at the left edge, above one in the lower left corner, below one in the middle or
    /// upper right.
    /// </summary>
    [Theory]
    [InlineData(0.5f, 0.5f, 0, -130, Alignment.Upper, 0)]
    [InlineData(0.05f, 0.5f, 130, 0, Alignment.Left, 90)]
    [InlineData(0.95f, 0.5f, -130, 0, Alignment.Right, -90)]
    [InlineData(0.05f, 0.05f, 0, 130, Alignment.LowerLeft, 180)]
    [InlineData(0.95f, 0.95f, 0, -130, Alignment.UpperRight, -90)]
    public void Hand_and_caption_follow_the_target_and_keep_to_its_inner_side(float x, float y, float gapX, float gapY,
        Alignment alignment, float turn)
    {
        FocusRequestProvider.RequestFocusWithHand(Focus("Here"));
        // Moved only after the request, so the mask has to follow the target instead of keeping
        // the place it had at first.
        target.Position = (new Vector2(x, y) * Screen.Size).XYZ();
        game.Seconds(1.5f);
        Assert.InRange(Vector3.Distance(target.Position, overlay.FocusMask.Position), 0, 1);
        Assert.Equal(new(gapX, gapY), ((RectTransform)overlay.TextOnFocus.transform).AnchoredPosition);
        Assert.Equal(alignment, overlay.TextOnFocus.Alignment);
        // A quaternion and its negative are the same rotation, hence the absolute value of the dot
        // product.
        Assert.Equal(1, Math.Abs(Quaternion.Dot(Rotations.AboutZ(turn), overlay.FocusHand.Rotation)), 0.001f);
    }

    [Fact]
    public void The_dimming_lets_only_its_button_be_pressed_and_goes_with_it()
    {
        Play("until GoHome\nwait 1\nspotlight Inventory\nwait 1\ntap H\nclick GoHome\nwait 1");
        // Neither the H key nor the click on GoHome got through the dimming, so the game has not
        // left this state.
        Assert.Equal(BlastrixGameState.Release, BrixGameStateProvider.GameState);
        var bag = FocusRequestProvider.FocusedButton!;
        Assert.Equal(Key.Tab, bag.Key);
        Assert.Equal((true, false), (OnScreen.FindShowing("Inventory/Key").Any(), OnScreen.FindShowing("Hand/Key").Any()));

        Play("tap Enter\nuntil RunInventory\nwait 1"); // as good as its own key
        Assert.False(overlay.FocusPanel.sceneObject.IsActive);
    }

    [Fact]
    public void In_a_row_of_buttons_the_hand_comes_from_below_with_the_key_that_it_covers()
    {
        Play("until GoHome\nunlock MiniMapAbility\nuntil OpenMap\nwait 1\npoint GoHome Here\nwait 1");
        var (hand, key) = (overlay.FocusHand, OnScreen.CenterOf(overlay.HandKey.transform));
        // The upright hand covers the key hint of GoHome, so the hint is shown at the hand
        // instead.
        Assert.Equal((1f, true, false), (hand.Up.Y, OnScreen.FindShowing("Hand/Key").Any(), OnScreen.FindShowing("GoHome/Key").Any()));
        // The hint must not lie on a neighbouring button either, where it would seem to belong to
        // that one.
        Assert.Null(Pointers.HitTest(key)?.GetComponentInParent<Button>());
        Assert.True(overlay.TextOnFocus.transform.Position.Y < key.Y); // the text covers neither of them
    }

    [Fact]
    public void Each_focus_ends_once_and_its_callback_may_ask_for_the_next()
    {
        FocusRequestProvider.RequestFocusWithHand(Focus("One"));
        // This request ends "One". Ending "Two" then runs a callback that requests "Three" while
        // the provider is still busy with the ending.
        FocusRequestProvider.RequestFocusWithHand(Focus("Two", then: () => FocusRequestProvider.RequestFocusWithDarken(Focus("Three"))));
        FocusRequestProvider.EndFocus();
        // With game time standing still, the overlay must nevertheless fade in fully.
        Clock.Scale = 0;
        game.Seconds(1);
        Assert.Equal(["One", "Two"], ended);
        Assert.Equal(1, overlay.FocusPanel.Alpha);
        Assert.Equal(new(200), overlay.FocusMask.SizeDelta);
        Assert.True(overlay.FocusImages[0].IsActiveAndEnabled);
        Assert.False(overlay.FocusHand.sceneObject.IsActive);

        // The focus outlives its target, and the two calls that follow still record "Three" only
        // once.
        target.sceneObject.Destroy();
        game.Frames(2);
        FocusRequestProvider.EndFocus();
        FocusRequestProvider.EndFocus();
        game.Seconds(1);
        Assert.Equal(["One", "Two", "Three"], ended);
        Assert.False(overlay.FocusPanel.sceneObject.IsActive);
    }
}
