using System.Security.Cryptography;
using System.Text;
using Backend;

namespace Blastrix.Server;

/// <summary>The code that new players need to join. It is stored in the database, which several servers can share.</summary>
internal sealed class JoinCode(BackendStore store)
{
    private const string _table = "Server", _field = "JoinCode";
    private const int _length = 12;

    public async Task<string> Get() =>
        DocumentJson.Read(await store.ReadDocument(_table, Tables.Host)).GetValueOrDefault(_field) as string ?? await Renew();

    /// <summary>Creates a new code. Existing players are not affected.</summary>
    public async Task<string> Renew()
    {
        var code = RandomNumberGenerator.GetString("ABCDEFGHJKLMNPQRSTUVWXYZ23456789", _length);
        await store.WriteDocument(_table, Tables.Host, DocumentJson.Write([new(_field, code)]));
        return code;
    }

    public async Task Check(string? code)
    {
        var expected = Encoding.UTF8.GetBytes(await Get());
        if (!CryptographicOperations.FixedTimeEquals(expected, Encoding.UTF8.GetBytes(code ?? "")))
            throw new BackendException(Refusal.Forbidden, "This invitation has ended. Ask the host for a new one.");
    }
}
