namespace Blastrix;

/// <summary>The first two goals that are marked on the minimap: the robot, then the sonar.</summary>
static class MiniMapStory
{
    /// <summary>The names of the marker tutorial's two steps.</summary>
    public const string ButtonLesson = "SonarMarker_InGamePanel", PanelLesson = "SonarMarker_MiniMap";

    static DS_StoryFlowGlobal Story => DS_StoryFlowGlobal.GlobalSingle;
    static DS_TutorialPersistent Lessons => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();

    /// <summary>False if the story does not have these missions.</summary>
    public static bool HasMissions => Story is { Mission_RescueRobot: not null, Mission_FindSonar: not null };
    public static bool IsRobotMissing => IsOpen(Story.Mission_RescueRobot);
    public static bool IsSonarMissing => IsOpen(Story.Mission_FindSonar);
    public static bool IsLessonCompleted => Lessons.SonarMarkerTutorialCompleted.Value;

    public static void CompleteLesson()
    {
        Lessons.SonarMarkerTutorialCompleted.Value = true;
        Lessons.SaveData(null);
    }

    static bool IsOpen(ItemKeyProvider? mission) => mission is not null && !mission.GetDataSet<DS_MissionItem>().IsCompleted;
}
