using System.Net;
using System.Net.Sockets;

namespace Blastrix;

/// <summary>Receives conversions on this computer, for trying them out. It also answers the request for the IP address.</summary>
sealed class ConversionListener : IDisposable
{
    readonly HttpListener _listener = new();
    readonly List<string> _messages = [];

    public ConversionListener()
    {
        // Port 0 is not supported, so ask the system for a free one.
        using (var probe = new TcpListener(IPAddress.Loopback, 0))
        {
            probe.Start();
            Address = $"http://127.0.0.1:{((IPEndPoint)probe.LocalEndpoint).Port}/";
        }
        _listener.Prefixes.Add(Address);
        _listener.Start();
        _ = Task.Run(Listen);
    }

    public string Address { get; }
    /// <summary>Decides the status code for each message.</summary>
    public Func<string, int> Answer { get; set; } = _ => 200;
    /// <summary>The answer to the request for the IP address.</summary>
    public string Ip { get; set; } = "127.0.0.1";

    public IReadOnlyList<string> Messages
    {
        get { lock (_messages) return [.. _messages]; }
    }

    public void Use()
    {
        var settings = DS_DatahashGlobal.GlobalSingle;
        (settings.Endpoint, settings.IpService, settings.IsEnabled) = (Address + "apptrack", Address + "ip", true);
    }

    public void Dispose() => _listener.Close();

    async Task Listen()
    {
        try
        {
            while (true) await Respond(await _listener.GetContextAsync());
        }
        catch (Exception error) when (error is HttpListenerException or ObjectDisposedException) { } // closed
    }

    async Task Respond(HttpListenerContext call)
    {
        try
        {
            if (call.Request.HttpMethod == "POST")
            {
                using var reader = new StreamReader(call.Request.InputStream);
                var message = await reader.ReadToEndAsync();
                lock (_messages) _messages.Add(message);
                call.Response.StatusCode = Answer(message);
            }
            else call.Response.OutputStream.Write(System.Text.Encoding.UTF8.GetBytes(Ip));
            call.Response.Close();
        }
        catch (Exception error) when (error is HttpListenerException or ObjectDisposedException or IOException)
        {
            Log.Info("The sender of a conversion has not waited for the answer.");
        }
    }
}
