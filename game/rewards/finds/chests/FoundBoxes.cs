namespace Blastrix;

static class FoundBoxes
{
    /// <summary>Returns the contents of all boxes in the pack, and raises an event for each opening.</summary>
    public static List<ItemKeyProviderCountPack> OpenBoxes(this ItemKeyProviderCountPack boxes)
    {
        List<ItemKeyProviderCountPack> contents = [];
        for (var left = boxes.Count; left > 0; left--)
        {
            var drawn = boxes.ItemKey.GetDataSet<DS_ItemBox>().GetGivenItemPack();
            contents.AddRange(drawn);
            ItemBoxOpenEvent.CreateAndSend(boxes.ItemKey, 1, drawn);
        }
        return contents;
    }
}
