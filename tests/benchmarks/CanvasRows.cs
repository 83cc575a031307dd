/*
 * Measures a canvas frame in three cases: nothing changes, one label gets new text, or a parent of
 * all the cards moves. Each benchmark first creates its headless host, then builds the same scene
 * with Menu, and hands Measure.Time a closure that ends in Frame. The three share one batcher,
 * which Frame empties after each drawing, so no frame adds to the quads of the one before.
 */
using System.Numerics;
using Engine;

namespace Benchmarks;

/// <summary>A menu of 1,000 widgets: 250 sliced cards, each with an icon and two texts.</summary>
static class CanvasRows
{
    static readonly Batcher batcher = new();

    internal static (Canvas Canvas, Label[] Labels) Menu()
    {
        var canvas = new SceneObject("Canvas").AddComponent<Canvas>();
        var texture = new Texture(72, 64, "Card");
        var card = new Sprite(texture, new(0, 0, 72, 64), new(0.5f), border: new(30));
        var labels = new Label[250];
        for (var i = 0; i < labels.Length; i++)
        {
            // Places cards in 16 columns: card 100 has column 4 and row 6, so it lies at (-280,
            // -240).
            var back = Add<Image>(canvas.transform, i % 16 * 70 - 560, i / 16 * 160 - 1200, 68, 150);
            (back.Sprite, back.Kind) = (card, ImageKind.Sliced);
            Add<Image>(back.transform, 0, 20, 40, 40);
            Add<Label>(back.transform, 0, -20, 60, 30).Text = "Bomb";
            // Only the lower text of each card is returned, so there is one label per card.
            labels[i] = Add<Label>(back.transform, 0, -50, 60, 30);
            labels[i].Text = "1,250";
        }
        return (canvas, labels);
    }

    static T Add<T>(Transform parent, float x, float y, float width, float height) where T : Component
    {
        var rect = new SceneObject("Widget", parent).AddComponent<RectTransform>();
        (rect.SizeDelta, rect.AnchoredPosition) = (new(width, height), new(x, y));
        return rect.sceneObject.AddComponent<T>();
    }

    static void Frame(HeadlessHost game, Canvas canvas)
    {
        game.Frames();
        canvas.Draw(batcher);
        batcher.Clear();
    }

    [Row("a frame of a canvas of 1,000 widgets, nothing changes", 0.05, Unit.Milliseconds)]
    static double Still()
    {
        using var game = new HeadlessHost();
        var (canvas, _) = Menu();
        return Measure.Time(() => Frame(game, canvas));
    }

    [Row("the same, and one label changes", 0.1, Unit.Milliseconds)]
    static double OneLabel()
    {
        using var game = new HeadlessHost();
        var (canvas, labels) = Menu();
        var count = 0;
        return Measure.Time(() =>
        {
            // The number differs from that of the previous call, so the label's text changes in
            // every measured frame.
            labels[100].Write($"{count++ % 5000:N0}");
            Frame(game, canvas);
        });
    }

    [Row("the same, and a panel of all of them moves", 1, Unit.Milliseconds)]
    static double AllMove()
    {
        using var game = new HeadlessHost();
        var (canvas, labels) = Menu();
        var panel = Add<CanvasGroup>(canvas.transform, 0, 0, 1000, 1000);
        // The parent of a label is its card. As each card has one entry in labels, each is moved
        // to the panel once.
        foreach (var label in labels) label.transform.Parent!.SetParent(panel.transform);
        var count = 0;
        return Measure.Time(() =>
        {
            panel.transform.LocalPosition = new(count++ % 100, 0, 0);
            Frame(game, canvas);
        });
    }
}
