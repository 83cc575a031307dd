using System.Globalization;
using System.Runtime.CompilerServices;
using System.Text;
using System.Text.Json;

namespace Norvane;

using Write = Action<Utf8JsonWriter, long>;

/// <summary>One call that writes a part of a value's JSON: a text, or a function and its argument.</summary>
readonly struct SaveStep(object what, long argument = 0)
{
    public static readonly Write
        StartObject = static (json, _) => json.WriteStartObject(), EndObject = static (json, _) => json.WriteEndObject(),
        StartArray = static (json, _) => json.WriteStartArray(), EndArray = static (json, _) => json.WriteEndArray(),
        Null = static (json, _) => json.WriteNullValue();

    static readonly Write
        _flag = static (json, flag) => json.WriteBooleanValue(flag != 0),
        _integer = static (json, number) => json.WriteNumberValue(number),
        _unsigned = static (json, number) => json.WriteNumberValue((ulong)number),
        _single = static (json, bits) => WriteSingle(json, BitConverter.Int32BitsToSingle((int)bits)),
        _double = static (json, bits) => WriteDouble(json, BitConverter.Int64BitsToDouble(bits)),
        _time = static (json, bits) => WriteTime(json, Unsafe.BitCast<long, DateTime>(bits));

    readonly object _what = what;
    readonly long _argument = argument;

    public static SaveStep Of(bool flag) => new(_flag, flag ? 1 : 0);
    public static SaveStep Of(long number) => new(_integer, number);
    public static SaveStep Of(int number) => new(_integer, number);
    public static SaveStep Of(ulong number) => new(_unsigned, (long)number);
    public static SaveStep Of(float number) => new(_single, BitConverter.SingleToInt32Bits(number));
    public static SaveStep Of(double number) => new(_double, BitConverter.DoubleToInt64Bits(number));
    public static SaveStep Of(decimal number) => new(number);
    public static SaveStep Of(DateTime time) => new(_time, Unsafe.BitCast<DateTime, long>(time));
    public static SaveStep Of(string text) => new(text);

    public void Run(Utf8JsonWriter json)
    {
        if (_what is Write write) write(json, _argument);
        else if (_what is string text) WriteText(json, text);
        else json.WriteNumberValue((decimal)_what);
    }

    public bool IsSameAs(in SaveStep other) => _argument == other._argument
        && (ReferenceEquals(_what, other._what) || _what.Equals(other._what));

    static void WriteSingle(Utf8JsonWriter json, float number)
    {
        if (float.IsFinite(number)) json.WriteNumberValue(number);
        else json.WriteStringValue(number.ToString(CultureInfo.InvariantCulture));
    }

    static void WriteDouble(Utf8JsonWriter json, double number)
    {
        if (double.IsFinite(number)) json.WriteNumberValue(number);
        else json.WriteStringValue(number.ToString(CultureInfo.InvariantCulture));
    }

    static void WriteTime(Utf8JsonWriter json, DateTime time)
    {
        Span<byte> text = stackalloc byte[40];
        time.TryFormat(text, out var length, "O", CultureInfo.InvariantCulture);
        json.WriteStringValue(text[..length]);
    }

    // Text that was cut in the middle of an emoji is invalid, but must not prevent the save.
    static void WriteText(Utf8JsonWriter json, string text)
    {
        try { json.WriteStringValue(text); }
        catch (ArgumentException) { json.WriteStringValue(Encoding.UTF8.GetBytes(text)); }
    }
}

/// <summary>
/// The state of a value at one moment, as the steps that write its JSON. Since it only refers to texts, it is taken several times faster
/// than the JSON is written. It shows whether a value has changed, and the JSON of a changed one can be written on another thread.
/// </summary>
sealed class SaveImage
{
    [ThreadStatic] static SaveImage? _current;

    SaveStep[] _steps = [];
    int _count;
    /// <summary>If set, the steps are run at once instead of being kept.</summary>
    Utf8JsonWriter? _json;

    /// <summary>The result is only valid until the next call on this thread.</summary>
    public static SaveImage Of(object? value)
    {
        var image = _current ??= new();
        image._count = 0;
        ValueWriter.Add(image, value);
        return image;
    }

    /// <summary>Writes a value without keeping an image, which would be several times as large as the JSON.</summary>
    public static void Write(Utf8JsonWriter json, object? value) => ValueWriter.Add(new() { _json = json }, value);

    public void Write(Utf8JsonWriter json)
    {
        foreach (ref readonly var step in Steps) step.Run(json);
    }

    public SaveImage Copy() => new() { _steps = Steps.ToArray(), _count = _count };

    public bool IsSameAs(SaveImage other)
    {
        if (_count != other._count) return false;
        for (var i = 0; i < _count; i++)
            if (!_steps[i].IsSameAs(other._steps[i])) return false;
        return true;
    }

    public void Add(Write write) => Add(new SaveStep(write));

    public void Add(SaveStep step)
    {
        if (_json is not null)
        {
            step.Run(_json);
            return;
        }
        if (_count == _steps.Length) Array.Resize(ref _steps, Math.Max(256, 2 * _count));
        _steps[_count++] = step;
    }

    ReadOnlySpan<SaveStep> Steps => _steps.AsSpan(0, _count);
}
