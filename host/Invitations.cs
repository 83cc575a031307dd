using System.Net.NetworkInformation;
using System.Net.Sockets;
using System.Security.Cryptography.X509Certificates;
using Backend;

namespace Blastrix.Server;

/// <summary>Creates the invitation line that players paste into their settings.</summary>
internal static class Invitations
{
    public static async Task<Invitation> Make(WebApplication app) =>
        Make(app.Configuration, app.Environment.ContentRootPath, app.Urls.First(), await app.Services.GetRequiredService<JoinCode>().Get());

    public static Invitation Make(WebApplicationBuilder builder, string joinCode) =>
        Make(builder.Configuration, builder.Environment.ContentRootPath, builder.Configuration[ServerSettings.Endpoint]!, joinCode);

    // The URL is the one on which the server listens, such as https://*:7443.
    private static Invitation Make(IConfiguration configuration, string folder, string url, string joinCode)
    {
        var listening = BindingAddress.Parse(url);
        var certificate = Path.Combine(folder, configuration[ServerSettings.Certificate]!);
        using var key = X509Certificate2.CreateFromPem(File.ReadAllText(certificate));

        // Only the host knows the computer's public address.
        if (configuration["Address"] is not { Length: > 0 } address)
            address = listening.Host is "*" or "+" or "0.0.0.0" or "[::]" ? LocalAddress() : listening.Host;
        if (Uri.CheckHostName(address) == UriHostNameType.IPv6) address = $"[{address.Trim('[', ']')}]";
        return Invitation.TryParseAddress(address, listening.Port, out var host, out var port)
            ? new Invitation(host, port, Invitation.FingerprintOf(key), joinCode)
            : throw new FormatException($"The setting Address holds {address} instead of a name or a number.");
    }

    private static string LocalAddress() => NetworkInterface.GetAllNetworkInterfaces()
        .Where(network => network.OperationalStatus == OperationalStatus.Up)
        .Select(network => network.GetIPProperties())
        .Where(network => network.GatewayAddresses.Count > 0)
        .SelectMany(network => network.UnicastAddresses)
        .FirstOrDefault(address => address.Address.AddressFamily == AddressFamily.InterNetwork)?.Address.ToString() ?? "localhost";
}
