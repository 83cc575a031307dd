namespace Engine;

/// <summary>
/// Computes a CRC-32C incrementally. It detects damage and changes, but not manipulation. A cryptographic hash would load a library of 10
/// MB on Linux.
/// </summary>
public struct Checksum
{
    public uint Value { get; private set; }

    public static uint Of(ReadOnlySpan<byte> bytes)
    {
        var sum = new Checksum();
        sum.Add(bytes);
        return sum.Value;
    }

    public void Add(ReadOnlySpan<byte> bytes)
    {
        var sum = ~Value;
        for (; bytes.Length >= sizeof(ulong); bytes = bytes[sizeof(ulong)..]) sum = BitOperations.Crc32C(sum, BitConverter.ToUInt64(bytes));
        foreach (var rest in bytes) sum = BitOperations.Crc32C(sum, rest);
        Value = ~sum;
    }
}
