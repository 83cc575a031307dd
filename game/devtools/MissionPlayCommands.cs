namespace Blastrix;

/// <summary>Play script commands that advance missions and the story.</summary>
static class MissionPlayCommands
{
    /// <summary>For each act: the mission sections that it opens, and the missions and items that complete it.</summary>
    static readonly string[][] _acts =
    [
        ["MiniMapAbility", "RescueRobot", "FindSonar", "JumpAbility", "ShieldAbility", "EnergyCellStory"],
        ["CopiesAbility", "HookAbility", "FindEnergyCell", "BringEnergyCell"],
        ["MagnetAbility", "RazivodStory"],
        ["FindWings", "DefeatRazivod", "RocketStory"],
        ["FuelBombAbility", "FindRocket", "LaunchRocket", "LavaSkinStory", "FindLavaSkin"],
        ["PassLavaGate", "ReachCore"],
    ];

    static IMissionsController Missions => GlobalServices.GetService<IMissionsController>();

    /// <summary>Sets the story to the beginning of an act; 7 is after the ending. Power, level and platforms do not change.</summary>
    [PlayCommand("story")]
    static void BeginAct(int act)
    {
        if (act < 1 || act > _acts.Length + 1)
            throw new FormatException($"the acts are 1 to {_acts.Length}, and {_acts.Length + 1} is the end.");
        foreach (var step in _acts.Take(act - 1).SelectMany(steps => steps).Select(name => Assets.Find<ItemKeyProvider>(name)!))
            if (step is SOContext_MissionSection) OpenSection(step);
            else if (step is SOContext_Mission) Complete(step);
            else Unlock(step);
    }

    [PlayCommand("open-section")]
    static void OpenSection(ItemKeyProvider section) => Missions.UnlockMissionSection(section);

    /// <summary>Opens the mission's section and completes the mission. Does not work for missions that count statistics.</summary>
    [PlayCommand("complete")]
    static void Complete(ItemKeyProvider mission)
    {
        var sections = DS_MissionGlobal.GlobalSingle.AllMissionSections.OwnItems();
        OpenSection(sections.FirstOrDefault(section => section.GetDataSet<DS_MissionSection>().Missions.OwnItems().Contains(mission))
            ?? throw new FormatException($"{mission.name} is in no mission section."));

        var item = mission.GetDataSet<DS_MissionItem>();
        switch (item.Mission)
        {
            case Mission_UnlockTheSonar: Unlock(DS_StoryFlowGlobal.GlobalSingle.SonarItemKey!); break;
            case Mission_ItemUnlocked kind: Unlock(kind.TargetItemKey); break;
            case Mission_SectionUnlocked kind: OpenSection(kind.MissionSection!); break;
            default: item.TryUnlockMission(); break;
        }
        if (!item.IsCompleted)
            throw new FormatException($"{mission.name} counts what the player does and cannot be completed by a script.");
    }

    /// <summary>Claims every completed mission of the unlocked sections.</summary>
    [PlayCommand("claim")]
    static void Claim()
    {
        foreach (var section in Missions.GetActiveMissionSections()) section.GetDataSet<DS_MissionSection>().ClaimCompletedMissions();
    }

    /// <summary>Makes the prestige reset available without its mission.</summary>
    [PlayCommand("force-prestige")]
    static void ForcePrestige() => GlobalDataSets.GetDataSet<DS_PrestigeGlobalPersistent>().PrestigeResetForcedToUnlock = true;

    // Replace the list as a download does: the locks open, but no "new ability" panel covers the next step of the script.
    static void Unlock(ItemKeyProvider item)
    {
        var equipment = GlobalDataSets.GetDataSet<DS_UnlockedEquipments>();
        equipment.UnlockedEquipments.Value = [.. equipment.UnlockedEquipments.Union([item.MinimizedKey])];
        equipment.SaveData(null);
    }
}
