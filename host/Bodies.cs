using System.IO.Pipelines;
using Backend;

namespace Blastrix.Server;

/// <summary>
/// Receives the bodies of all calls before they are unpacked and handled, and sends the responses. The other side can take as long as they
/// like, so all unfinished bodies share a limited amount of memory. Handling one takes more memory, but never waits for the sender, so few
/// are handled at once.
/// </summary>
internal sealed class Bodies(int mostBytes = 128 << 20)
{
    private const int _handledAtOnce = 8;

    /// <summary>In the order in which they began.</summary>
    private readonly List<Body> _unfinished = [];
    private readonly SemaphoreSlim _places = new(_handledAtOnce);
    private long _bytes;

    private sealed class Body
    {
        public Pipe Content { get; } = new(new PipeOptions(pauseWriterThreshold: 0));
        public long Length { get; set; }
        public CancellationTokenSource Refusal { get; } = new();
    }

    public async Task Handle(HttpContext context, RequestDelegate next)
    {
        if (HttpMethods.IsGet(context.Request.Method))
        {
            await Send(context, next);
            return;
        }
        var body = new Body();
        try
        {
            await Receive(body, context);
            try
            {
                context.Request.Body = body.Content.Reader.AsStream(leaveOpen: true);
                await next(context);
            }
            finally
            {
                _places.Release();
            }
        }
        finally
        {
            await body.Content.Reader.CompleteAsync();
        }
    }

    /// <summary>The response to a GET can be a whole file. If it is refused, the connection ends.</summary>
    private async Task Send(HttpContext context, RequestDelegate next)
    {
        var body = new Body();
        lock (_unfinished) _unfinished.Add(body);
        using var refusal = body.Refusal.Token.Register(context.Abort);
        context.Response.OnStarting(() =>
        {
            Count(body, context.Response.ContentLength ?? 0);
            return Task.CompletedTask;
        });
        try
        {
            await next(context);
        }
        finally
        {
            Forget(body);
        }
    }

    /// <summary>Returns when the body is complete and there is a place to handle it.</summary>
    private async Task Receive(Body body, HttpContext context)
    {
        var (source, content) = (context.Request.Body, body.Content.Writer);
        using var stop = CancellationTokenSource.CreateLinkedTokenSource(context.RequestAborted, body.Refusal.Token);
        lock (_unfinished) _unfinished.Add(body);
        try
        {
            while (await source.ReadAsync(content.GetMemory(), stop.Token) is > 0 and var length)
            {
                content.Advance(length);
                Count(body, length);
            }
            await _places.WaitAsync(stop.Token);
        }
        catch (OperationCanceledException) when (body.Refusal.IsCancellationRequested)
        {
            throw new BackendException(Refusal.TooOften, "The server has too much to do. Try again later.");
        }
        finally
        {
            await content.CompleteAsync();
            Forget(body);
        }
    }

    /// <summary>
    /// If the memory is used up, refuses the largest body, because packed, honest ones are small. If there are several, refuses the oldest.
    /// </summary>
    private void Count(Body body, long length)
    {
        lock (_unfinished)
        {
            if (!_unfinished.Contains(body)) return; // already refused
            body.Length += length;
            _bytes += length;
            if (_bytes <= mostBytes) return;
            var largest = _unfinished.MaxBy(unfinished => unfinished.Length)!;
            Forget(largest);
            _ = largest.Refusal.CancelAsync();
        }
    }

    private void Forget(Body body)
    {
        lock (_unfinished)
            if (_unfinished.Remove(body)) _bytes -= body.Length;
    }
}
