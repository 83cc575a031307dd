/*
 * Checks the helpers for text, for comparing values and for finding types and fields by
 * reflection. The largest part reads and writes lines in which "|" separates the entries and a
 * value has the form type*name=value. The tests call static helpers and share only the constant
 * sample line.
 */
using System.Globalization;

namespace Norvane.Tests;

public class TextUtilityTests
{
    /// <summary>
    /// Contains a repeated name, a value with a second "=", and an entry without any value.
    /// </summary>
    const string Line = "note|flag*Boss|f*speed=2.5|i*a=1|f*speed=3.5|i*c=3=9|flag*Deep|s*title=x|b*loop=True|i*broken";

    [Fact]
    public void A_line_gives_its_flags_and_values()
    {
        Assert.Equal(["Boss", "Deep"], StringRead.GetFlags(Line));
        Assert.True(StringRead.ContainsFlag(Line, "Deep") && !StringRead.ContainsFlag(Line, "flag*Deep"));
        Assert.True(StringRead.GetFloat(Line, "f*speed", out var speed));
        // The name occurs twice, and the last value wins over 2.5.
        Assert.Equal(3.5f, speed);
        // A single value is looked up with its type prefix; the bare name finds nothing.
        Assert.False(StringRead.GetFloat(Line, "speed", out _));
        Assert.True(StringRead.GetBool(Line, "b*loop", out var loop) && loop);
        // The line has i*a but no s*a, so the type must match too. The result is then an empty
        // text and not null.
        Assert.False(StringRead.GetString(Line, "s*a", out var missing));
        Assert.Equal("", missing);

        StringRead.GetAllInts(Line, out var names, out var values);
        Assert.Equal(["a", "c"], names);
        // Of "3=9" only the part up to the second "=" counts, and the entry without a value is
        // left out.
        Assert.Equal([1, 3], values);
        Assert.Equal(3.5f, StringRead.GetAllFloats(Line)["speed"]);
        // GetAllTyped keeps the type prefix in its keys, while GetAllFloats drops it.
        Assert.Equal("x", StringRead.GetAllTyped(Line)["s*title"]);
    }

    [Fact]
    public void Values_are_written_independently_of_the_culture()
    {
        var before = CultureInfo.CurrentCulture;
        try
        {
            // German writes a decimal comma, so code that followed the culture would write "2,5"
            // and misread "2.5".
            CultureInfo.CurrentCulture = new CultureInfo("de-DE");
            Assert.Equal("f*speed=2.5", StringRead.ConstructFloat("speed", 2.5f));
            Assert.True(StringRead.GetFloat("f*speed=2.5", "f*speed", out var speed));
            Assert.Equal(2.5f, speed);
        }
        finally { CultureInfo.CurrentCulture = before; }
    }

    /// <summary>
    /// The last mark in "a/b/c" counts, and it stays in the result. An input without the mark comes
    /// back whole.
    /// </summary>
    [Theory]
    [InlineData("a/b/c", "/", "/c")]
    [InlineData("/abc", "/", "/abc")]
    [InlineData("abc", "/", "abc")]
    [InlineData("ab_ab", "_", "_")]
    public void Text_before_a_mark_goes(string input, string mark, string rest) => Assert.Equal(rest, input.RemoveUntilString(mark));

    [Fact]
    public void Words_are_tidied_and_joined()
    {
        Assert.Equal("Hello", "hELLO".GetFriendlyWord());
        // A null keeps its place as an empty text, so the separators around it remain.
        Assert.Equal("a, , c", new[] { "a", null, "c" }.CombineWithSeparator(", "));
        // Both code points lie above 0xFFFF, so each takes two chars in the string.
        Assert.Equal("👍🏽", new Emoji([0x1F44D, 0x1F3FD]).ToString());
    }

    [Fact]
    public void Vectors_and_numbers_are_compared_with_the_tolerance_of_their_type()
    {
        // A difference of 0.000001 is within the tolerance, and one hundred times as much, 0.0001,
        // is not.
        var near = new Vector3(0, 0, 0.000001f);
        Assert.True(TypeUtility.EvaluateVectorEqualityKnownType(Vector3.Zero, near, typeof(Vector3)));
        Assert.False(TypeUtility.EvaluateVectorEqualityKnownType(Vector3.Zero, near * 100, typeof(Vector3)));
        // Both quaternions stand for the same rotation, but the components are compared and those
        // differ.
        Assert.False(TypeUtility.EvaluateVectorEqualityKnownType(Quaternion.Identity, -Quaternion.Identity, typeof(Quaternion)));
        Assert.True(TypeUtility.EvaluateNumberEqualityKnownType(2f, 2f, typeof(float)));
        // Byte is not among the types this method handles, so even equal values give false.
        Assert.False(TypeUtility.EvaluateNumberEqualityKnownType((byte)2, (byte)2, typeof(byte)));
    }

    [Fact]
    public void Types_are_found_below_their_base()
    {
        // This search includes the base type itself, while the next one returns only the derived
        // type.
        Assert.Contains(typeof(Base), TypeUtility.GetAllTypesFromBaseType<Base>());
        Assert.Equal([typeof(Derived)], ReflectiveEnumerator.GetEnumerableOfType<Base>());
        // The fields of the type itself come first, then those of its base. A field hidden by
        // "new" is therefore listed twice.
        Assert.Equal(["own", "hidden", "hidden"], ReflectionUtils.GetAllFields(typeof(Derived)).Select(field => field.Name));
    }

    class Base { protected int hidden; }
    class Derived : Base { int own; new int hidden; }
}
