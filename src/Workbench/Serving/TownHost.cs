using System.Net;
using System.Text;
using HttpRequest = Engine.HttpRequest;
using HttpResponse = Engine.HttpResponse;

namespace Workbench;

/// <summary>The town behind a socket of this machine. It answers one request after the other.</summary>
public sealed class TownHost : IDisposable
{
    private const int LargestBody = 20_000_000,
        LargestPart = 64 * 1024;

    private static readonly TimeSpan LongestSilence = TimeSpan.FromSeconds(10);

    private readonly HttpListener _listener = new();
    private readonly Lock _turn = new();
    private readonly LocalServer _town;

    public TownHost(LocalServer town, int port)
    {
        (_town, Address) = (town, $"http://127.0.0.1:{port}");
        _listener.Prefixes.Add(Address + "/");
        _listener.Start();
    }

    public string Address { get; }

    /// <summary>Until it is disposed.</summary>
    /// <param name="log">Hears of each request; never of headers, queries or bodies, which hold ids and passwords.</param>
    public void Run(Action<string> log)
    {
        while (_listener.IsListening)
        {
            try
            {
                // A game that stops in mid-sentence keeps no other waiting.
                Serve(_listener.GetContext(), log).Forget();
            }
            catch (Exception failure) when (failure is HttpListenerException or ObjectDisposedException)
            {
                // The host has been closed.
            }
        }
    }

    public void Dispose() => _listener.Close();

    private async Task Serve(HttpListenerContext context, Action<string> log)
    {
        try
        {
            var answer = Answer(context.Request, await ReadBody(context.Request).ConfigureAwait(false));
            lock (_turn)
                log($"{answer.Status} {context.Request.HttpMethod} {context.Request.Url?.AbsolutePath}");
            (context.Response.StatusCode, context.Response.ContentType) = (answer.Status, "application/json");
            await Write(context.Response, Encoding.UTF8.GetBytes(answer.Text)).ConfigureAwait(false);
        }
        catch (Exception failure) when (failure is HttpListenerException or ObjectDisposedException or IOException or TimeoutException)
        {
            // The game has hung up or fallen silent.
            context.Response.Abort();
        }
    }

    /// <summary>In parts, for a long answer may take its time as long as somebody reads it.</summary>
    private static async Task Write(HttpListenerResponse response, byte[] bytes)
    {
        response.ContentLength64 = bytes.Length;
        foreach (var part in bytes.Chunk(LargestPart))
            await response.OutputStream.WriteAsync(part).AsTask().WaitAsync(LongestSilence).ConfigureAwait(false);
        response.Close();
    }

    /// <summary>Nothing when it is too large. What a request says of its length may be wrong or missing.</summary>
    private static async Task<string?> ReadBody(HttpListenerRequest request)
    {
        using var body = new MemoryStream();
        var buffer = new byte[LargestPart];
        var length = 0;
        // Whoever is still writing when the answer comes can't read it, so what is too much is read, too, up to twice as much.
        while (
            length <= 2 * LargestBody
            && await request.InputStream.ReadAsync(buffer).AsTask().WaitAsync(LongestSilence).ConfigureAwait(false) is > 0 and var count
        )
        {
            length += count;
            if (length <= LargestBody)
                body.Write(buffer, 0, count);
        }
        return length <= LargestBody ? Encoding.UTF8.GetString(body.GetBuffer(), 0, (int)body.Length) : null;
    }

    private HttpResponse Answer(HttpListenerRequest request, string? body)
    {
        if (body is null)
            return new(413);
        var message = new HttpRequest(request.RawUrl ?? "/", request.HttpMethod, request.HasEntityBody ? body : null)
        {
            Headers = request
                .Headers.AllKeys.OfType<string>()
                .ToDictionary(name => name, name => request.Headers[name] ?? "", StringComparer.OrdinalIgnoreCase),
        };
        try
        {
            lock (_turn)
                return _town.Answer(message);
        }
        catch (Exception failure)
        {
            Log.Exception(failure);
            return new(500);
        }
    }
}
