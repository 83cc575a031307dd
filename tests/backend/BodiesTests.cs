using System.IO.Pipelines;
using Blastrix.Server;
using Microsoft.AspNetCore.Builder;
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

    [Fact]
    public async Task If_slow_readers_fill_the_memory_the_largest_response_is_cut_off()
    {
        const int megabyte = 1 << 20;
        await using var server = WebApplication.Create();
        server.Urls.Add("http://127.0.0.1:0");
        server.Use(new Bodies(mostBytes: 30 * megabyte).Handle);
        server.MapGet("/{megabytes}", (int megabytes) => Results.Bytes(new byte[megabytes * megabyte]));
        await server.StartAsync();
        using var readers = new HttpClient { BaseAddress = new(server.Urls.Single()) };

        var large = await readers.GetAsync("/20", HttpCompletionOption.ResponseHeadersRead);
        var small = await readers.GetAsync("/11", HttpCompletionOption.ResponseHeadersRead);
        await Assert.ThrowsAnyAsync<Exception>(() => large.Content.ReadAsByteArrayAsync());
        Assert.Equal(11 * megabyte, (await small.Content.ReadAsByteArrayAsync()).Length);
        Assert.Equal(20 * megabyte, (await readers.GetByteArrayAsync("/20")).Length);
    }
}
