/*
 * Tests how a slot container shares two places among requesters. The constructor clones a
 * container with slots 0 and 1, and the callbacks built by Requester write what happens into told.
 * The theory plays a script of steps and compares the log; the other test releases a place in the
 * middle of a request.
 */
using Engine;

namespace Norvane.Tests;

public class UISlotTests : GameTest
{
    readonly List<string> told = [];
    readonly UISlotContainer container;

    public UISlotTests()
    {
        Content.Load([ContentFile.FromText("Slots.json", """
            { "blueprint": { "components": [{ "type": "UISlotContainer", "slots": ["0", "1"] }],
                "children": [{ "name": "0", "rect": "Fill" }, { "name": "1", "rect": "Fill" }] } }
            """)], typeof(Actor).Assembly);
        container = Objects.Clone(Assets.Find<SceneObject>("Slots")!).GetComponent<UISlotContainer>()!;
    }

    // A step is a requester with its priority, "-" with a requester to release it, or "!" to destroy the first place.
    [Theory]
    [InlineData("A1 B5", "A=0 B=0 A>1")]
    [InlineData("X1 Y1 Z1 X1 -X", "X=0 Y=1 Y>0 Z=1")]
    [InlineData("A1 B1 C2", "A=0 B=1 C=0 A>1 B-")]
    [InlineData("A1 ! B1", "A=0 A- B=1")]
    public void Slots_are_given_by_priority_and_then_in_the_order_of_the_requests(string steps, string expected)
    {
        var requesters = new Dictionary<char, UISlotRequester>();
        foreach (var step in steps.Split(' '))
            if (step == "!")
            {
                // The frame after it lets the destruction take effect before the next step. A is
                // then told that it has no place, and B gets slot 1.
                Objects.Destroy(container.Slots[0].sceneObject);
                game.Frames(1);
            }
            else if (step[0] == '-') container.ReleaseSlot(requesters[step[1]]);
            else
            {
                // TryAdd keeps the first requester of a letter, so a second "X1" repeats the
                // request with the same object and must add nothing to the log.
                requesters.TryAdd(step[0], Requester(step[0], step[1] - '0'));
                container.RequestSlot(requesters[step[0]], out _);
            }
        Assert.Equal(expected, string.Join(' ', told));
    }

    [Fact]
    public void A_requester_may_release_its_place_from_its_callback()
    {
        var (shy, other) = (Requester('S', 9), Requester('A', 1));
        shy.OnSlotAssigned += _ => container.ReleaseSlot(shy);
        container.RequestSlot(other, out _);

        // Priority 9 beats 1, so shy takes slot 0 and gives it up inside the callback. The request
        // therefore reports failure, and other ends up in slot 0 again.
        Assert.False(container.RequestSlot(shy, out _));
        Assert.Same(other, container.GetOccupant(container.Slots[0]));
        Assert.Equal(1, container.FreeSlotCount);
    }

    /// <summary>
    /// In the log "=" is a first assignment, "&gt;" a move to another slot and "-" the loss of the
    /// place.
    /// </summary>
    UISlotRequester Requester(char name, int priority) =>
        new(priority, slot => told.Add($"{name}={slot.name}"), slot => told.Add($"{name}>{slot.name}"), () => told.Add($"{name}-"));
}
