using Engine;

namespace Blastrix.Tests;

/// <summary>The real game with four locked abilities, each of which makes the unit faster, and twice as much while it is active.</summary>
public class AbilityTests : UnitPanelGame
{
    const string Page = "Dialog/Abilities/Look/";
    static readonly string[] names = ["Sprint", "Dash", "Rush", "Bolt"];

    static ContentFile[] Abilities =>
    [
        .. names.Select(name => ContentFile.FromText($"{name}.json", $$"""
            { "type": "SOContext_AbilityItemBase<ActiveAbilityProperty>", "lists": ["Abilities", "SelectableAbilities", "UpgradableAbilities"],
              "keywords": [{ "Key": "ItemType", "StringValue": "Ability" }, { "Key": "ItemTypeCount", "StringValue": "{{name}}" }],
              "ItemName": { "value": "{{name}}" },
              "IconGetter": { "IconGetter": { "type": "IconGetter_DirectSprite", "sprite": "IconJump" } },
              "LockedItem": { "Lock": { "type": "EquipmentLock_Simple" } },
              "UpgradeAbleItem": { "maxUpgradeLevel": 2, "upgradeCosts": [{ "requiredItemKey": "Coin", "costArray": [100] }] },
              "SkillItem": { "UsableBlueprint": "Sprinting", "VisibleOnlyIfUnlocked": true,
                "AbilityProperties": [{ "Cooldown": 5 }, { "Cooldown": 3.5 }, { "Cooldown": 3.5 }],
                "AttributeTargets": [{ "TargetAttribute": { "AttributeType": "MoveSpeed" }, "Addition": 1 },
                  { "TargetAttribute": { "AttributeType": "MoveSpeed" }, "Addition": 2 }] } }
            """)),
        ContentFile.FromText("Sprinting.json", """
            { "blueprint": { "components": ["GOPoolMember",
                { "type": "BlastrixAbility_AddEffect", "effectBlueprint": "SprintEffect", "duration": 2, "stopActions": "ReturnPool",
                  "poolMember": "." }] } }
            """),
        ContentFile.FromText("SprintEffect.json", """{ "blueprint": { "extends": "Effect" } }"""),
        ContentFile.FromText("EmptyPage.json", GameContent.Files.Single(file => file.Name == "AbilitiesPage").Text),
        ContentFile.FromText("abilities/AbilitiesPage.json", $$"""
            { "blueprint": { "extends": "EmptyPage",
                "set": { "MNF_AbilityUpgradePanel.AbilityUpgradeActors": [{{string.Join(',', names.Select(name => $"\"Look/Cards/{name}\""))}}] },
                "children": [{ "name": "Look", "children": [{ "name": "Cards", "children": [{{string.Join(',', names.Select(Card))}}] }] }] } }
            """),
    ];

    static string Card(string name) =>
        $$"""{ "name": "{{name}}", "blueprint": "AbilityCard", "set": { "BrixItemKeyManifest.value": "{{name}}" } }""";
    static IActor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    static IAbilityUserService User => Unit.GetDataSet<IAbilityUserService>();
    static float Speed => Unit.GetDataSet<IBlastrixAttributeProvider>().MoveSpeedAttribute!.Current;
    static void Unlock(string name) => Item(name).GetDataSet<DS_LockedItem>().Lock!.Unlock();

    void UnlockAndConfirm(string name)
    {
        Unlock(name);
        Play("push AbilityUnlockedPanel/Great\nuntil gone AbilityUnlockedPanel/Great");
    }

    [Fact]
    public void An_ability_lasts_cools_down_and_leaves_nothing_behind_however_it_ends()
    {
        Start(null, Abilities);
        Play("state Release\nnolevels");
        var (sprint, speed, uses) = (Item("Sprint"), Speed, 0);
        Assert.False(User.TryUseAbility(sprint, null));

        UnlockAndConfirm("Sprint");
        Assert.Equal(++speed, Speed);
        Assert.True(User.TryUseAbility(sprint, () => uses++));
        Assert.Equal(speed + 1, Speed);
        game.Seconds(2.5f);
        Assert.False(User.IsAbilityActive(sprint));
        Assert.Equal(speed, Speed);
        Assert.Equal(2.5f, User.GetAbilityCooldown(sprint), 0.1f);
        Assert.False(User.TryUseAbility(sprint, () => uses++));
        Assert.Equal(1, uses);

        Assert.True(User.TryGetAbility(sprint, out var ability));
        ability.CooldownModification = -5;
        Assert.True(User.TryUseAbility(sprint, null));
        User.DeactivateAllAbilities();
        Assert.Equal(speed, Speed);

        Assert.True(User.TryUseAbility(sprint, null));
        Play("push GoHome\nstate Base");
        Assert.False(User.CanUseAbility(sprint));
        Assert.Equal(speed, Speed);

        // The next run reuses the pooled actor at the new level.
        Play("own Sprint 1\npush Dig\nstate Release");
        Assert.Equal(++speed, Speed);
        Assert.True(User.TryUseAbility(sprint, null));
        Assert.Equal(3.5f, User.GetAbilityCooldown(sprint), 0.01f);
        Assert.Equal(speed + 2, Speed);
        User.RemoveAbility(sprint);
        Assert.Equal(speed, Speed);

        User.AddAbility(sprint);
        Assert.True(User.CanUseAbility(sprint));
        Unit.GetDataSet<IAttributeModificationHandler>().RequestHandle(new(-10000, null, null, null));
        Unlock("Dash");
        Assert.Empty(Unit.GetDataSet<DS_AbilityUser>().AbilityActors);
    }

    [Fact]
    public void The_page_sells_the_unlocked_abilities_from_a_carousel()
    {
        GoToBase(Abilities);
        foreach (var name in names[..3]) UnlockAndConfirm(name);
        var news = GlobalDataSets.GetDataSet<DS_PlayerAbilityLogicPersistent>();
        news.HasNewUnlockedAbilityNotification = true;
        Play("own Coin 500");
        Open();
        Assert.True(IsShown("Tabs/AbilitiesTab/News"));

        Play("tap C\nwait 0.5");
        Assert.False(news.HasNewUnlockedAbilityNotification);
        Assert.False(IsShown("Tabs/AbilitiesTab/News"));
        Assert.False(IsShown(Page + "Cards/Bolt"));
        Assert.Equal("-1.5", Text(Page + "Cards/Dash/Cooldown/Gain"));

        Play("tap Digit2\nwait 0.5"); // the card in the middle
        Assert.Equal("3.5", Text(Page + "Cards/Dash/Cooldown/Now"));
        Assert.False(IsShown(Page + "Cards/Dash/Cooldown/Gain"));
        Assert.Equal(1 + 2 + 1, Attributes.GetAttributeStatus(BlastrixAttributeType.MoveSpeed).Modifiers.Sum(bonus => bonus.Addition));

        Assert.Equal(0, X("Dash"));
        Play("press 2700 1900\nmove 2200 1900 0.2\nwait 0.1\nrelease\nwait 1");
        Assert.Equal(0, X("Rush"));
        Assert.False(IsShown(Page + "Next"));
        Play("tap Left\ntap Z\nwait 0.5\ntap C\nwait 0.5\ntap Left\nwait 0.1");
        Assert.Equal(0, X("Sprint"));

        // A new ability comes last, so that the others keep their keys.
        Play("own Coin 5000\ntap Escape\nwait 0.5");
        UnlockAndConfirm(names[3]);
        Open();
        Play("tap C\nwait 0.5\ntap Right\nwait 0.5");
        Assert.Equal(Key.Digit4, Find(Page + $"Cards/{names[3]}").GetComponentInChildren<Button>()!.Key);

        static float X(string card) => ((RectTransform)Find(Page + "Cards/" + card)).AnchoredPosition.X;
    }
}
