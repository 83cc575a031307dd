using Engine;

namespace Blastrix.Tests;

/// <summary>Dialogues in a run of the real game.</summary>
public class DialogueTests : GameStart
{
    readonly List<string> finished = [];

    public DialogueTests()
    {
        Start(null, ContentFile.FromText("TalkingArea.json", """
            { "blueprint": { "position": [100, 0], "components": [
                { "type": "ActorDetectingArea", "detectedActorGroupKey": "Player", "useCustomDetectionArea": true, "customDetectionArea": [-5, -5, 10, 10] },
                { "type": "DialogueRequestArea", "detectingArea": ".", "dialogueRequest": { "DialogueSequence": [{ "DialogueText": "Halt." }] } } ] } }
            """));
        Play("state Release\nwait 1");
    }

    static DS_DialogueSystem Dialogues => DS_DialogueSystem.GlobalSingle;
    static bool IsOpen => OnScreen.Find("Bubble").Any();
    static bool IsHudOpen => OnScreen.Find("GoHome").Any();
    static string Text => OnScreen.Find("Bubble/Line").Single().GetComponent<Label>()!.Text;
    static float WorldButtonAlpha => Objects.FindAll<HiddenBehindPanels>().Single().GetComponent<CanvasGroup>()!.Alpha;
    static float CameraX => GlobalDataSets.GetDataSet<EnCameraDataset>().GamePlayCamera!.transform.Position.X;
    static Transform? Portrait => OnScreen.Find("Portrait/Robot").SingleOrDefault()?.Parent;

    static BrixDialogue Line(string text, string portrait = "") =>
        new() { DialogueText = text, DialogueImage = new() { AssetReference = new(portrait) } };

    /// <summary>Shows a line. Afterwards, the dialogue is closed or the given action runs.</summary>
    BrixDialogueRequest Say(string text, Action? then = null) => Dialogues.RequestDialogue(Line(text), _ =>
    {
        finished.Add(text);
        (then ?? Dialogues.CloseDialogue)();
    });

    void ReadAndGoOn() => Play("wait 1.2\ntap Enter\nwait 0.5");

    [Theory]
    [InlineData("Go <b>on</b>", 3, "Go ")]
    [InlineData("Go <b>on</b>", 4, "Go <b>o")]
    [InlineData("Go <b>on</b>", 6, "Go <b>on</b>")]
    [InlineData("1 < 2", 3, "1 < 2")]
    public void Typing_never_cuts_a_tag(string text, int visible, string shown) =>
        Assert.Equal(shown, text[..State_DialoguePanelControl.RevealedLength(text, visible)]);

    [Fact]
    public void Lines_are_typed_skipped_and_left_one_by_one_while_the_hud_is_away()
    {
        BrixDialogue[] lines = [Line("The first line.", "RobotPortrait"), Line("Second.", "RobotPortrait"),
            Line("Third.", "RobotAlarmedPortrait")];
        lines[0].OnDialogueEnd = line => finished.Add(line.DialogueText);
        var request = Dialogues.RequestDialogue(lines);
        game.Seconds(0.6f);
        Assert.InRange(Text.Length, 4, 12);
        Assert.False(IsHudOpen);
        Assert.Equal(0, WorldButtonAlpha);
        var first = Portrait!;

        Play("tap Enter\nwait 2 frames");
        Assert.Equal("The first line.", Text);
        Assert.Empty(finished);
        ReadAndGoOn();
        Assert.Equal(["The first line."], finished);
        Assert.Same(first, Portrait);
        ReadAndGoOn();
        Assert.StartsWith("RobotAlarmed", Portrait!.name);
        Assert.Null(LoadableRegistry<SceneObject>.GetAsset("RobotPortrait"));
        Assert.False(request.IsDialogueSequenceEnded);
        ReadAndGoOn();
        Assert.True(request.IsDialogueSequenceEnded);
        Assert.Equal("Third.", Text);

        Dialogues.CloseDialogue();
        game.Seconds(0.5f);
        Assert.False(IsOpen);
        Assert.True(IsHudOpen);
        Assert.Equal(1, WorldButtonAlpha);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_callback_that_requests_the_next_dialogue_runs_once(bool closesFirst)
    {
        Say("One", then: () =>
        {
            if (closesFirst) Dialogues.CloseDialogue();
            Say("Two");
        });
        ReadAndGoOn();
        game.Seconds(1);
        Assert.Equal("Two", Text);
        ReadAndGoOn();
        Assert.Equal(["One", "Two"], finished);
        Assert.True(IsHudOpen);
    }

    [Theory]
    [InlineData(0)] // the panel is still loading
    [InlineData(0.5f)]
    public void A_new_request_finishes_the_old_one_which_cannot_close_it(float after)
    {
        var old = Say("Old");
        game.Seconds(after);
        Say("New");
        game.Seconds(1.5f);
        Assert.True(old.IsDialogueSequenceEnded);
        Assert.Equal(["Old"], finished);
        Assert.Equal("New", Text);
    }

    [Theory]
    [InlineData("empty")]
    [InlineData("closed while loading")]
    [InlineData("gone home")]
    [InlineData("no panel")]
    public void A_dialogue_that_is_not_read_still_ends_and_leaves_the_screen(string how)
    {
        if (how == "no panel")
        {
            GlobalServices.GetService<IToggleableProvideService>().OverrideBlueprint("DialoguePanel", new("Missing"));
            ExpectError("no SceneObject Missing");
            ExpectError("DialoguePanel failed to load");
        }
        var request = how == "empty" ? Dialogues.RequestDialogue([], _ => Dialogues.CloseDialogue()) : Say("Wait!");
        if (how == "closed while loading") Dialogues.CloseDialogue();
        if (how == "gone home") Play("wait 0.5\nraise RequestRebase\nstate Base");
        game.Seconds(1);
        Assert.True(request.IsDialogueSequenceEnded);
        Assert.False(IsOpen);
        Assert.Equal(how != "gone home", IsHudOpen);
    }

    [Fact]
    public void A_dialogue_that_begins_as_the_player_pauses_can_be_read()
    {
        Say("Wait!");
        Play("tap Escape\nwait 1.5");
        Assert.True(Clock.IsSuspended);
        Assert.Equal("Wait!", Text);
        Play("tap Enter\nwait 0.5\npush PausePanel/GoOn\nwait 0.5");
        Assert.False(IsOpen || Clock.IsSuspended);
    }

    [Fact]
    public void At_the_base_a_dialogue_closes_without_a_hud_to_go_back_to()
    {
        Play("push GoHome\nstate Base");
        Say("Welcome back.");
        ReadAndGoOn();
        Assert.False(IsOpen);
        Assert.Equal(BlastrixGameState.Base, BrixGameStateProvider.GameState);
    }

    [Fact]
    public void An_area_speaks_each_time_it_is_entered()
    {
        var area = Objects.Clone(Assets.Find<SceneObject>("TalkingArea")!).transform;
        for (var visit = 0; visit < 2; visit++)
        {
            area.Position = default;
            game.Seconds(1.5f);
            Assert.Equal("Halt.", Text);
            ReadAndGoOn();
            Assert.True(IsHudOpen);
            area.Position = new(100, 0, 0);
            game.Seconds(0.5f);
        }
    }

    [Fact]
    public void The_player_plays_on_during_a_remark_which_waits_for_dialogues_and_pauses()
    {
        Play("nofinds\nown DefaultBomb 9\nput 0 -9\nwait 0.5");
        var blasts = 0;
        BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!.onBlastrixUsedUsableItem += _ => blasts++;
        var remark = Dialogues.MakeRemark([Line("Mind the gap."), Line("Or don't.")], _ => finished.Add("remark"));
        Play("wait 0.5\ntap Space\nwait 1\ntap Tab\nuntil RunInventory/Close\nwait 9\ntap Escape\nwait 0.5");
        Assert.Equal((1, 0), (blasts, remark.CurrentDialogueIndex));

        Say("Excuse me.");
        Play("wait 9");
        Assert.Equal(0, remark.CurrentDialogueIndex);
        ReadAndGoOn();
        Play("until \"Or don't.\"\nuntil gone RemarkBox/Text");
        Assert.Equal(["Excuse me.", "remark"], finished);

        // If the player goes home in the middle, the rest is shown later.
        remark = Dialogues.MakeRemark([Line("One."), Line("Two.")], _ => finished.Add("late"));
        Play("wait 0.5\npush GoHome\nstate Base");
        Assert.True(remark.IsDialogueSequenceEnded);
        Assert.DoesNotContain("late", finished);
    }

    [Theory]
    [InlineData("read")]
    [InlineData("raise RequestRebase\nstate Base\npush Dig\nstate Release")]
    [InlineData("wreck\nstate Base\npush Dig\nstate Release")]
    public void However_the_explanation_of_a_platform_ends_the_unit_and_the_camera_are_free(string end)
    {
        Lessons.AreSkipped = false;
        Play($"nofinds\nown FirstMapSection2 0\nmap FirstMap 3 -88.4\ntimeout 30\nuntil DialoguePanel/Line\nwait 1\n{end}\nwait 2");
        var unit = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        Assert.False(IsOpen || unit.GetDataSet<IBlastrixMovementController>().IsMovementFrozen);
        Assert.False(DS_Tutorial.GlobalSingle.AnyFocusedTutorial(TutorialRunStage.InGame));
        Assert.Equal(unit.MovementTransform.Position.X, CameraX, 1f);
    }
}
