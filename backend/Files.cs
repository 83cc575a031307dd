namespace Backend;

internal static class Files
{
    public static Task<int> Write(Query query, string folder, string name, byte[] bytes, string metadata) => query.Execute(
        $"""
        INSERT INTO file (folder, name, size, metadata, bytes) VALUES ({folder}, {name}, {(long)bytes.Length}, {metadata}, {bytes})
        ON CONFLICT (folder, name) DO UPDATE SET size = excluded.size, metadata = excluded.metadata, bytes = excluded.bytes
        """);
}
