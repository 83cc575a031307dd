namespace Blastrix;

/// <summary>Play script commands for the base's menu.</summary>
static class MenuPlayCommands
{
    static DS_MenuPanel Menu =>
        ActorUtility.GetGlobalList(CG_ToggleableActor.Group)!.Find(panel => panel.ActorID == "MenuPanel")!.GetDataSet<DS_MenuPanel>();

    /// <summary>Shows a feature's popup, with the icon of the first tab.</summary>
    [PlayCommand("announce")]
    static void Announce(string popup) => Menu.MapsOpenedPopup.transform.Parent!.Find(popup)!.GetComponent<MenuItemUnlockedPopup>()!
        .Show((RectTransform)Menu.MenuTabButtons[0].transform.Find("Face/Icon")!, null);

    /// <summary>Locks the first tab.</summary>
    [PlayCommand("lock-tab")]
    static void LockTab() => Menu.MenuTabButtons[0].GetDataSet<DS_MenuTabButton>().RegisterForLock(Menu);

    [PlayCommand("interstitial-seen")]
    static void SeeInterstitial() => GlobalDataSets.GetDataSet<IPersistentAdDataSet>().HasSeenInterstitialAdEver = true;
}
