/*
 * Checks both notations of a vector, short text with a colon and a pair of JSON properties, by
 * reading and writing them.
 */
using System.Numerics;
using System.Text.Json;
using static Blastrix.KeyFileSaveCustomTypeUtility;

namespace Blastrix.Tests;

public class VectorTextTests
{
    /// <summary>
    /// The last two parts count: "7" gives only y, and "1:2:3" drops the 1.
    /// </summary>
    [Theory]
    [InlineData("1.5:-2.2", 1.5f, -2.2f)]
    [InlineData("3,5:4", 3.5f, 4)]
    [InlineData("7", 0, 7)]
    [InlineData("1:2:3", 2, 3)]
    [InlineData(null, 0, 0)]
    public void A_vector_is_read_from_text(string? text, float x, float y) => Assert.Equal(new(x, y), ReadVector2Custom(text));

    [Fact]
    public void A_vector_is_written_as_rounded_text_or_as_two_exact_properties()
    {
        var vector = new Vector2(1.5f, -2.25f);
        Assert.Equal("1.5:-2.2", GetVector2StringToWrite(vector, 1));

        using var file = new MemoryStream();
        // Closing the writer flushes it, so the stream is complete before ToArray.
        using (var writer = new Utf8JsonWriter(file))
        {
            writer.WriteStartObject();
            WriteVector2(vector, writer);
            writer.WriteEndObject();
        }
        var reader = new Utf8JsonReader(file.ToArray());
        reader.Read();
        Assert.Equal(vector, ReadVector2(ref reader));
    }
}
