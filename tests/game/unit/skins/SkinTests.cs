/*
 * Tests how the unit changes its skin, what a skin does to its attributes and wheels, and what the
 * details panel shows. Request sends a change, which a test can complete by setting IsChanging to
 * false. The properties at the top look everything up anew on each access, so they also work after
 * a restart, while a body kept in a variable shows whether it was replaced.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The real skins on the real unit.</summary>
public class SkinTests : MenuGame
{
    static Actor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    static IBlastrixAttributeProvider Attributes => Unit.GetDataSet<IBlastrixAttributeProvider>();
    static IActor Worn => Unit.GetDataSet<DS_BlastrixSkinOwner>().ActiveSkinInstance!;
    static string WornName => ((Actor_ShellSkinUsable)Worn).SelfItemKeyProvider.name;

    static Dictionary<BlastrixAttributeType, float> Values() => Enum.GetValues<BlastrixAttributeType>()
        .ToDictionary(type => type, type => Attributes.GetNumericAttribute(new UpgradeKeyGetter_BlastrixAttribute(type))!.Current);

    /// <summary>
    /// The event hands over the request before StartChanging is called. With isAnimated, the change
    /// stays open until the caller sets IsChanging to false, so a test decides in which order
    /// changes end.
    /// </summary>
    static ChangeBlastrixRequest Request(string skin, bool isAnimated = false, IActor? target = null)
    {
        var request = new ChangeBlastrixRequest { TargetedActor = target ?? Unit, RequestedSkinKey = Item(skin), IsChanging = isAnimated };
        EventRegistry<ChangeBlastrixRequest>.Raise("ChangeSkin", request);
        request.StartChanging();
        return request;
    }

    [Fact]
    public void Every_skin_brings_its_bonus_and_leaves_nothing_behind()
    {
        StartAtBase();
        var standard = Values();
        // The values without a skin, found by taking off the bonuses of the standard one. If that
        // adds 1 and the next skin 2, a value of 6 must become 6 - 1 + 2 = 7; a bonus left behind
        // would make it 8.
        var bare = new Dictionary<BlastrixAttributeType, float>(standard);
        foreach (var bonus in Item("StandardSkin").GetDataSet<DS_BlastrixSkinItem>().ExtraAttributes)
            bare[bonus.TargetAttribute.AttributeType] -= bonus.Addition;

        // All in a single frame, without waiting for the lift and before the old bodies are destroyed.
        foreach (var skin in DS_PlayerShellSkinLogic.GlobalSingle.AvailableSkins.KeyDictionary.Values)
        {
            Request(skin.name).IsChanging = false;
            var expected = new Dictionary<BlastrixAttributeType, float>(bare);
            foreach (var bonus in skin.GetDataSet<DS_BlastrixSkinItem>().ExtraAttributes)
                expected[bonus.TargetAttribute.AttributeType] += bonus.Addition;
            foreach (var (type, value) in Values()) Assert.Equal(expected[type], value, 0.001f);
        }
        Request("StandardSkin").IsChanging = false;
        Play("wait 0.2");
        // This comparison is exact, unlike the one above, where subtracting and adding can round.
        Assert.Equal(standard, Values());
        Assert.Single(Objects.FindAll<Actor_ShellSkinUsable>());
        Assert.Empty(errors);
    }

    [Fact]
    public void A_change_waits_for_its_animation_yields_to_a_newer_one_and_is_saved_at_once()
    {
        StartAtBase();
        Item("RacerSkin").GetDataSet<DS_LockedItem>().Lock!.Unlock();
        var first = Worn;
        // Neither request may replace the body: the first asks for the skin already worn, the
        // second is for a different actor.
        Request("StandardSkin");
        Request("LavaSkin", target: Menu);
        Assert.Same(first, Worn);

        var (older, newer) = (Request("LavaSkin", isAnimated: true), Request("RacerSkin", isAnimated: true));
        // The newer request has taken over, so finishing the older one changes nothing.
        older.IsChanging = false;
        Assert.Same(first, Worn);
        newer.IsChanging = false;
        Assert.Equal("RacerSkin", WornName);
        Play("wait 2 frames");
        Kill();

        Start();
        Play("until Dig");
        Assert.Equal("RacerSkin", WornName);
        // A choice that names no known skin must fall back to the standard one.
        GlobalDataSets.GetDataSet<IVar<string>>().Value = "ItemType=Skin,ItemTypeCount=Gone";
        Assert.Equal("StandardSkin", WornName);
        Assert.Empty(errors);
    }

    [Fact]
    public void Wheels_hang_out_in_the_air_give_way_to_rock_and_come_back_after_a_wreck()
    {
        Start();
        Play("state Release\nnolevels\nskin SawSkin\nwait 1");
        var skin = Worn.GetDataSet<DS_BlastrixSkin>();
        var wheel = skin.ShellVisualParts[1];
        // Measured anew on each call: about 0.4 at first, MaxMovement in the air, MinMovement when
        // snapped.
        float Reach() => wheel.Part.LocalPosition.Length();
        Assert.Equal(ShellVisualPartsStatus.Dynamic, skin.Status);
        Assert.Equal(0.4f, Reach(), 0.03f);
        Play("put 0 6 0");
        Assert.Equal(wheel.MaxMovement, Reach(), 0.005f);
        skin.Status = ShellVisualPartsStatus.SnappedToMin;
        Play("wait 0.2");
        Assert.Equal(wheel.MinMovement, Reach(), 0.001f);

        // The piece is held here because a wreck takes it off its parent. Shape reads it together
        // with the collider's radius and the drag, which must also return to their old values.
        var (piece, physics) = (wheel.LaunchedSceneObject!, Unit.GetDataSet<BasePhysicsDataSet>());
        (Vector3, Quaternion, Vector3, float, float) Shape() =>
            (piece.transform.LocalPosition, piece.transform.LocalRotation, piece.transform.LocalScale, physics.CircleCollider!.Radius,
                physics.Rigidbody!.Drag);
        var intact = Shape();
        // The second run starts from restored parts, so it would show what the first had left
        // changed.
        for (var run = 0; run < 2; run++)
        {
            Play("down A\nwait 0.4\nup A\nwreck\nwait 0.5");
            Assert.Null(piece.transform.Parent);
            Assert.InRange(skin.ShellVisualParts[0].LaunchedSceneObject!.transform.Position.Y - Worn.transform.Position.Y, 1, 5);
            Play("state Base\nwait 0.5");
            Assert.Same(wheel.Part, piece.transform.Parent);
            Assert.Equal(intact, Shape());
            Dig();
        }
        // Quitting while the pieces are still loose must not cause errors.
        Play("wreck\nwait 0.2");
        Quit();
        Assert.Empty(errors);
    }

    [Fact]
    public void The_details_show_one_model_and_either_the_energy_or_the_lock()
    {
        StartAtBase();
        Item("RacerSkin").GetDataSet<DS_LockedItem>().Lock!.Unlock();
        Play("show UpgradePanel\npush SkinsTab\nwait 1\ntap I\nuntil SkinDetailsPanel/Energy\nuntil \"Fully charged\"\nuntil \"5\"\nwait 0.5");
        // The old sheet must be gone before the next one opens, or the waits could match the old
        // one.
        Play("tap Escape\nuntil gone SkinDetailsPanel/Sheet\nwait 0.5\npush LavaSkin/Info\nuntil SkinDetailsPanel/Lock\nwait 0.5");
        var sheet = Objects.FindAll<State_BlastrixSkinDetailsPanel>().Single().transform.Parent!.Find("Look/Frame/Dialog/Sheet")!;
        Assert.False(sheet.Find("Energy")!.sceneObject.IsActive);
        // An earlier sheet has already shown a model, which must not remain beside this one.
        Assert.Equal(1, sheet.Find("Model")!.ChildCount);
        Assert.Equal(Item("LavaSkin").GetDataSet<DS_LockedItem>().GetLockDescription(),
            sheet.Find("Lock/Text")!.GetComponent<Label>()!.Text);
        Play("tap Escape\nuntil gone SkinDetailsPanel/Sheet\nwait 0.5\npush RacerSkin/Info\nuntil \"+0.1 Blast\"\nuntil \"+1.5 Speed\"\nwait 0.5");
        Play("push SkinDetailsPanel/Close\nuntil gone SkinDetailsPanel/Sheet\nuntil SkinsTab");
        Assert.Empty(errors);
    }
}
