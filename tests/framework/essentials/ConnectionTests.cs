/*
 * Checks what the connection data set reports while State_InternetConnectionCheck runs, with a
 * switchable device network and a small local server. The constructor makes the data set global
 * and records its two change events, Watch enters the state, and game.Frames drives it. Traced
 * empties the record as it reads it, so an assertion covers just the changes since the one before.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;

namespace Norvane.Tests;

public class ConnectionTests : GameTest
{
    readonly DS_InternetConnection connection = new();
    readonly List<string> trace = [];

    public ConnectionTests()
    {
        GlobalDataSets.SetDataSet(connection);
        connection.onHasInternetConnectionChanged += has => trace.Add(has ? "online" : "offline");
        connection.onCanReachAdServicesChanged += can => trace.Add(can ? "reached" : "unreached");
    }

    static void Watch(params List<string> urls)
    {
        var state = new SceneObject("Watch").AddComponent<State_InternetConnectionCheck>();
        state.Urls = urls;
        // The state is entered by hand and has to work without an actor.
        state.CheckoutEnter(null!);
    }

    string Traced()
    {
        var text = string.Join(' ', trace);
        trace.Clear();
        return text;
    }

    [Fact]
    public void A_lost_network_is_noticed_at_once_and_so_is_its_return()
    {
        Device.IsOffline = true;
        Watch();
        Assert.Equal("offline unreached", Traced());
        // Staying offline is no change, so further frames report nothing.
        game.Frames(3);
        Assert.Equal("", Traced());

        Device.IsOffline = false;
        game.Frames();
        Assert.Equal("online", Traced());
        game.Frames();
        Assert.Equal("reached", Traced()); // there is no address to check
        Device.IsOffline = true;
        game.Frames();
        Assert.Equal("offline unreached", Traced());
    }

    [Theory]
    [InlineData(200, "unreached reached")]
    [InlineData(404, "unreached")]
    [InlineData(0, "unreached")] // the server closes the connection
    public void Unreachable_unless_the_address_returns_success(int status, string expected)
    {
        // Port 0 lets the system choose a free port, which is known once the server has started.
        using var server = new TcpListener(IPAddress.Loopback, 0);
        server.Start();
        _ = Task.Run(Answer);
        var isOver = false;
        connection.onAdServiceConnectionTestEnded += () => isOver = true;
        Watch($"http://{server.LocalEndpoint}/");
        // Waits in real time, since the answer comes from another thread, and gives up after 1000
        // rounds.
        for (var patience = 1000; !isOver && patience > 0; patience--)
        {
            game.Frames();
            Thread.Sleep(5);
        }
        // Comparing isOver as well makes a timeout fail, even where "unreached" is expected.
        Assert.Equal((true, expected), (isOver, Traced()));

        async Task Answer()
        {
            using var caller = await server.AcceptTcpClientAsync();
            server.Stop(); // a second request finds no server
            // Leaving here disposes the caller, which closes the connection without an answer.
            if (status == 0) return;
            var talk = caller.GetStream();
            await talk.ReadAtLeastAsync(new byte[1000], 1);
            await talk.WriteAsync(Encoding.ASCII.GetBytes($"HTTP/1.1 {status} Done\r\nContent-Length: 0\r\n\r\n"));
        }
    }
}
