namespace Blastrix;

/// <summary>An upgrade card for one bomb. A number of cards buys the next level.</summary>
public class SOContext_BombUpgradeItem : ItemKeyProviderDataSetContext
{
    public DSInstaller<StringVar> Name = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    public DSInstaller<DS_BlastrixCollectedItemCommon> Collected = new();
    public DSInstaller<DS_BrixObtainedItem> ObtainedItem = new();
    public DSInstaller<DS_ItemValue> ItemValue = new();
    public DSInstaller<DS_ItemBoxContainedLock> ContainedLock = new();
    public DSInstaller<RefVar<ItemKeyProvider>> BelongingBombKey = new();

    public override IDataSetInstaller[] GetInstallers() =>
        [Name, IconGetter, Collected, ObtainedItem, ItemValue, ContainedLock, BelongingBombKey];

    /// <summary>For tools that create cards: copies name, picture, keywords and description from the bomb.</summary>
    public void ImportValuesFrom(SOContext_BombItem bombItem, string suffix)
    {
        Name.DataSet!.Value = bombItem.ItemName + suffix;
        if (bombItem.IconGetter.DataSet!.IconGetter is IconGetter_RequestMapSprite { RequestSpritePacks: [var first, ..] })
            IconGetter.DataSet!.IconGetter = new IconGetter_DirectSprite { Sprite = first.Sprite };
        BelongingBombKey.DataSet!.Value = bombItem;
        ObtainedItem.DataSet!.Description = bombItem.ObtainedItem.Description;

        KeywordInfo[] keywords = [.. KeyWordInfos];
        for (var i = 0; i < 2; i++) keywords[i] = new() { Key = keywords[i].Key, StringValue = bombItem.KeyWordInfos[i].FinalValue };
        SetKeywords(keywords);
        name = MinimizedKey + "_ItemKP";
    }
}
