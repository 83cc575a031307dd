using System.IO.Pipelines;
using Blastrix.Server;
using Microsoft.AspNetCore.Http;

namespace Backend.Tests;

public class BodiesTests
{
    [Fact]
    public async Task If_unfinished_bodies_fill_the_memory_the_largest_one_is_refused()
    {
        var bodies = new Bodies(mostBytes: 100);
        var (small, large) = (new Pipe(), new Pipe());
        var (smallCall, largeCall) = (Send(small), Send(large));
        await large.Writer.WriteAsync(new byte[80]);
        await small.Writer.WriteAsync(new byte[33]);
        Assert.Equal(Refusal.TooOften, await DocumentTests.Refused(() => largeCall));
        await small.Writer.CompleteAsync();
        Assert.Equal(33, await smallCall);

        async Task<int> Send(Pipe sender)
        {
            var context = new DefaultHttpContext { Request = { Method = "PUT", Body = sender.Reader.AsStream() } };
            using var received = new MemoryStream();
            await bodies.Handle(context, handled => handled.Request.Body.CopyToAsync(received));
            return (int)received.Length;
        }
    }
}
