using Engine;

namespace Blastrix.Tests;

/// <summary>A unit with two sounds, one of which is played at random.</summary>
public class SoundStateTests : Yard
{
    readonly List<PlaySoundArgs> heard = [];

    CoreActor Unit(string states, string components = "", bool ignoresReverb = false)
    {
        var unit = Unit(states, $$"""{ "type": "BrixSoundManifest", "soundDataSet": { "ignoreReverbZone": {{(ignoresReverb ? "true" : "false")}}, "clips": [{ "Volume": 0.8 }] } } {{components}}""", "",
            ContentFile.FromText("signals.json", """
                { "signals": [
                    { "key": "PlaySound", "argument": "PlaySoundArgs", "raised": { "BrixSoundDataSet.playSoundEvent": "Global", "SimplePlaySoundState.event": "Global", "State_PlaySoundOnMoment.event": "Global" } },
                    { "key": "Honk", "neverRaised": true, "heard": { "PlaySoundOnEventState.event": "Context" } } ] }
                """),
            ContentFile.FromText("items.json", """
                { "list": "ItemKeyProvider", "assets": [{ "name": "Ore", "keywords": [{ "Key": "Ore" }] }, { "name": "Coin", "keywords": [{ "Key": "Coin" }] }] }
                """),
            ContentFile.FromText("words.json", """{ "list": "GenericKey", "assets": ["Ore", "Coin"] }"""));
        EventRegistry<PlaySoundArgs>.Register("PlaySound", (_, sound) => heard.Add(sound));
        return unit;
    }

    [Theory]
    [InlineData(false, false, 1, 0.8f, false)]
    [InlineData(true, false, 1, 0.8f, false)]
    [InlineData(true, true, 0.5f, 0.4f, true)]
    public void A_sound_comes_from_where_its_actor_is(bool isDistant, bool follows, float multiplier, float volume, bool ignoresReverb)
    {
        var unit = Unit("", ignoresReverb: ignoresReverb);
        unit.transform.Position = new(3, 4, 0);
        unit.GetDataSet<BrixSoundDataSet>().PlayRandom(multiplier, isDistant, follows, 2);
        var sound = Assert.Single(heard);
        Assert.Equal((volume, 2, isDistant, ignoresReverb),
            (sound.Volume, sound.Delay, sound.IsVolumeDependOnDistance, sound.BypassReverbZones));
        Assert.Equal((isDistant ? new(3, 4, 0) : default, follows ? unit.transform : null), (sound.Position, sound.FollowTransform));
    }

    [Fact]
    public void Sounds_answer_events_counts_and_states()
    {
        GlobalDataSets.SetDataSet(new MainFlowDataSet { IsApplicationInjected = true });
        GlobalDataSets.SetDataSet(new InventoryData());
        var unit = Unit("""
            "PlaySoundOnEventState", "PlaySoundOnButtonClickState",
            { "type": "PlaySoundOnItemCountChanged", "useCustomKey": true, "customKey": "Ore" },
            { "type": "SimplePlaySoundState", "playOnEnter": true, "playOnExit": true, "audioClips": [{ "Volume": 0.3 }] }
            """, ""","Button", { "type": "MNF_ButtonVariable", "value": "." }""");
        // Played on entry, before the listener was added.
        Assert.Empty(heard);
        EventRegistry.Raise(unit, "Honk");
        Assert.Single(heard);
        DefaultPlayerInventory.Data.AddItem("Ore=", 2, false);
        DefaultPlayerInventory.Data.AddItem("Coin=", 2, false);
        DefaultPlayerInventory.Data.RemoveItem("Ore=", 1, false);
        Assert.Equal(3, heard.Count);
        unit.GetComponent<Button>()!.Click();
        Assert.Equal(4, heard.Count);

        unit.StopIfNot();
        Assert.Equal(0.3f, heard[4].Volume);
        unit.GetComponent<Button>()!.Click();
        EventRegistry.Raise(unit, "Honk");
        DefaultPlayerInventory.Data.AddItem("Ore=", 2, false);
        Assert.Equal(5, heard.Count);
    }

    [Theory]
    [InlineData("Bang", "", 0.3f, 1)]
    [InlineData("Bang", "\"useDataset\": true, \"follow\": true,", 0.8f, 1)]
    [InlineData("Unheard of", "", 0, 0)]
    public void A_sound_comes_at_a_moment_of_an_animation(string moment, string settings, float volume, int count)
    {
        var unit =
            Unit($$"""{ "type": "State_PlaySoundOnMoment", {{settings}} "momentID": "{{moment}}", "audioClips": [{ "Volume": 0.3 }] }""",
                """, { "type": "ClipAnimationListManifest", "attributeList": [{ "DataSet": { "momentSetups": [{ "MomentID": "Bang", "Moment": 0.5 }] } }] }""");
        var bang = unit.GetDataSet<ClipAnimationDataSet>().GetMoment("Bang");
        foreach (var _ in new[] { 1, 2 })
        {
            bang.ResetMoment();
            bang.InvokeMomentIfNotPassed();
        }
        Assert.Equal(count, heard.Count);
        if (count == 0) return;
        Assert.Equal((volume, true, settings == "" ? null : unit.transform),
            (heard[0].Volume, heard[0].IsVolumeDependOnDistance, heard[0].FollowTransform));
    }
}
