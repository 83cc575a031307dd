/*
 * Checks the easing functions, looked up by enum value and by name through reflection, and the
 * sorting of a table by its keys.
 */
using Engine;
using static Blastrix.NorqEasing;

namespace Blastrix.Tests;

public class ValueTests
{
    [Fact]
    public void Every_ease_has_its_function_and_its_slope_under_its_name()
    {
        foreach (var ease in Enum.GetValues<NorqEasing.Ease>())
        {
            Assert.EndsWith(((Engine.Ease)ease).ToString(), ease.ToString());
            Assert.Equal(Named(ease.ToString())(2, 6, 0.3f), GetEasingFunction(ease)!(2, 6, 0.3f));
            Assert.Equal(Named(ease + "D")(2, 6, 0.3f), GetEasingFunctionDerivative(ease)!(2, 6, 0.3f));
            Assert.Equal(0.3f, GetEasingFunction(ease)!(0.1f, 0.3f, 1), 1e-3f);
        }
        // The third argument is not clamped to 1: (6 - 2) * 2 * 2 + 2 = 18.
        Assert.Equal(18, EaseInQuad(2, 6, 2));
        Assert.Equal(8, EaseInQuadD(2, 6, 1));
        Assert.Equal(0.3f, EaseInOutElastic(0.1f, 0.3f, 1));
        Assert.Null(GetEasingFunction((NorqEasing.Ease)32));
        Assert.Null(GetEasingFunctionDerivative((NorqEasing.Ease)(-1)));

        static Function Named(string name) => typeof(NorqEasing).GetMethod(name)!.CreateDelegate<Function>();
    }

    [Fact]
    public void Tables_can_be_put_in_the_order_of_their_keys()
    {
        // Key 9 is added and removed again, so the sort runs on a table that has lost an entry,
        // and each value has to move with its key.
        IntIntDictionary table = new() { [9] = 0, [5] = 50, [1] = 10, [3] = 30 };
        table.Remove(9);
        table.Sort();
        Assert.Equal([1, 3, 5], table.Keys);
        Assert.Equal([10, 30, 50], table.Values);
    }
}
