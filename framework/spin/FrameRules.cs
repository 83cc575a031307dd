namespace Norvane;

/// <summary>Asks for one frame: a prize for each cell of the grid.</summary>
public class GenerateSpinFrameArgs
{
    public Dictionary<ItemKeyProvider, int> SpinItemFrequencyMap = [];
    /// <summary>Whether prizes sink to the bottom of their column. Only for the last frame of a spin.</summary>
    public bool FillBottom;
    /// <summary>Whether no cell may stay empty.</summary>
    public bool FillFrameCompletely;
    /// <summary>
    /// The frame by column, from the bottom up. It still holds the last frame, so that later listeners may change single cells.
    /// </summary>
    public ItemKeyProvider?[][] FilledFrame = [];
    public int Width, Height;
    /// <summary>Its place within the spin, from 0.</summary>
    public int FrameSpinIndex;

    public static ItemKeyProvider?[][] NewFrame(int width, int height) =>
        [.. Enumerable.Range(0, width).Select(_ => new ItemKeyProvider?[height])];
}

/// <summary>
/// Fills frames from a shuffled bag that contains each prize as often as its weight says. Other rules then change its frames.
/// </summary>
public class State_GenerateSpinFrames : MonoStateComponent
{
    [Authored] EventField<GenerateSpinFrameArgs> _generateSpinFrame = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_generateSpinFrame, OnGenerateFrame);
    }

    public void OnGenerateFrame(EventArgs eventArgs, GenerateSpinFrameArgs frameArgs)
    {
        var bag = FillBag(frameArgs, out var total);
        bag.Shuffle();
        var frame = frameArgs.FilledFrame;
        for (var column = 0; column < frameArgs.Width; column++)
            for (var row = 0; row < frameArgs.Height; row++) frame[column][row] = bag[column * frameArgs.Height + row];
        if (!frameArgs.FillBottom || total >= frameArgs.Width * frameArgs.Height) return;
        foreach (var column in frame) Sink(column);
    }

    static List<ItemKeyProvider?> FillBag(GenerateSpinFrameArgs frameArgs, out int total)
    {
        List<ItemKeyProvider?> bag = [];
        total = 0;
        foreach (var (item, weight) in frameArgs.SpinItemFrequencyMap)
        {
            total += weight;
            for (var i = 0; i < weight; i++) bag.Add(item);
        }
        var canRepeat = frameArgs.FillFrameCompletely && total > 0;
        for (var missing = frameArgs.Width * frameArgs.Height - total; missing > 0; missing--)
            bag.Add(canRepeat ? bag[Chance.Range(0, total)] : null);
        return bag;
    }

    static void Sink(ItemKeyProvider?[] column)
    {
        var lowest = 0;
        for (var row = 0; row < column.Length; row++)
        {
            if (column[row] is not { } item) continue;
            column[row] = null;
            column[lowest++] = item;
        }
    }
}
