using System.Net;
using System.Text;
using HttpRequest = Engine.HttpRequest;
using HttpResponse = Engine.HttpResponse;

namespace Workbench;

/// <summary>Makes the local server available on a port of this computer. It processes one request at a time.</summary>
public sealed class LocalServerHost : IDisposable
{
    private const int MaxRequestBodyBytes = 20_000_000,
        ChunkBytes = 64 * 1024;

    private static readonly TimeSpan RequestTimeout = TimeSpan.FromSeconds(10);

    private readonly HttpListener _listener = new();
    private readonly Lock _lock = new();
    private readonly LocalServer _server;

    public LocalServerHost(LocalServer server, int port)
    {
        _server = server;
        Url = $"http://127.0.0.1:{port}";
        _listener.Prefixes.Add(Url + "/");
        _listener.Start();
    }

    public string Url { get; }

    /// <summary>Processes requests until the host is disposed.</summary>
    /// <param name="log">
    /// Called with a line for each request. The line has no headers, queries or bodies, because these contain IDs and passwords.
    /// </param>
    public void ServeRequests(Action<string> log)
    {
        while (_listener.IsListening)
        {
            try
            {
                // Not awaited, so that a slow or interrupted request does not delay others.
                RespondTo(_listener.GetContext(), log).FireAndForget();
            }
            catch (Exception failure) when (failure is HttpListenerException or ObjectDisposedException)
            {
                // The host was closed while it waited for a request.
            }
        }
    }

    public void Dispose() => _listener.Close();

    private async Task RespondTo(HttpListenerContext context, Action<string> log)
    {
        try
        {
            var answer = GetResponse(context.Request, await ReadBodyUnlessTooLarge(context.Request).ConfigureAwait(false));
            lock (_lock)
                log($"{answer.StatusCode} {context.Request.HttpMethod} {context.Request.Url?.AbsolutePath}");
            context.Response.StatusCode = answer.StatusCode;
            context.Response.ContentType = "application/json";
            await WriteResponse(context.Response, Encoding.UTF8.GetBytes(answer.Text)).ConfigureAwait(false);
        }
        catch (Exception failure) when (failure is HttpListenerException or ObjectDisposedException or IOException or TimeoutException)
        {
            // The game has disconnected or stopped responding.
            context.Response.Abort();
        }
    }

    /// <summary>Writes the response in parts, each with its own timeout.</summary>
    private static async Task WriteResponse(HttpListenerResponse response, byte[] bytes)
    {
        response.ContentLength64 = bytes.Length;
        foreach (var part in bytes.Chunk(ChunkBytes))
            await response.OutputStream.WriteAsync(part).AsTask().WaitAsync(RequestTimeout).ConfigureAwait(false);
        response.Close();
    }

    /// <summary>Returns null if the body is too large. Its bytes are counted, because the length in the header may be wrong.</summary>
    private static async Task<string?> ReadBodyUnlessTooLarge(HttpListenerRequest request)
    {
        using var body = new MemoryStream();
        var buffer = new byte[ChunkBytes];
        const int MaxBytesReadBeforeErrorResponse = 2 * MaxRequestBodyBytes;
        var length = 0;
        // The client reads the error response only after it has sent the whole body, so a body that is too large is read as well.
        while (length <= MaxBytesReadBeforeErrorResponse)
        {
            var readCount = await request.InputStream.ReadAsync(buffer).AsTask().WaitAsync(RequestTimeout).ConfigureAwait(false);
            if (readCount == 0)
                break;
            length += readCount;
            if (length <= MaxRequestBodyBytes)
                body.Write(buffer, 0, readCount);
        }
        return length <= MaxRequestBodyBytes ? Encoding.UTF8.GetString(body.GetBuffer(), 0, (int)body.Length) : null;
    }

    private HttpResponse GetResponse(HttpListenerRequest request, string? body)
    {
        if (body is null)
            return new((int)HttpStatusCode.RequestEntityTooLarge);
        var message = new HttpRequest(request.RawUrl ?? "/", request.HttpMethod, request.HasEntityBody ? body : null)
        {
            Headers = request
                .Headers.AllKeys.OfType<string>()
                .ToDictionary(name => name, name => request.Headers[name] ?? "", StringComparer.OrdinalIgnoreCase),
        };
        try
        {
            lock (_lock)
                return _server.RespondToRequest(message);
        }
        catch (Exception failure)
        {
            Log.Exception(failure);
            return new(500);
        }
    }
}
