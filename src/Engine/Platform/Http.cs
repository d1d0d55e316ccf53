using System.Collections.Concurrent;
using System.Text;

namespace Engine;

public sealed record HttpRequest(string Url, string Method = "GET", string? Body = null)
{
    public Dictionary<string, string> Headers { get; init; } = [];
    public string ContentType { get; init; } = "application/json";
    public float TimeoutSeconds { get; init; } = 10;

    /// <summary>False for a request with headers that may only be sent to one host. Redirects are then not followed.</summary>
    public bool FollowsRedirects { get; init; } = true;
}

/// <summary>A response. Status 0 means that no response arrived; <see cref="Error"/> then contains the reason.</summary>
public sealed record HttpResponse(int StatusCode, string Text = "", string? Error = null)
{
    public Dictionary<string, string> Headers { get; init; } = new(StringComparer.OrdinalIgnoreCase);
    public byte[] Bytes
    {
        get => field ?? Encoding.UTF8.GetBytes(Text);
        init;
    }

    /// <summary>How long a simulated server takes to respond.</summary>
    public float SimulatedDelaySeconds { get; init; }
    public bool IsSuccess => StatusCode is >= 200 and < 300;
    public bool IsTimeout => Error == Http.TimeoutError;
}

/// <summary>
/// Sends requests to servers on the network or inside the game. Errors are returned as responses and never thrown, and no response arrives
/// in the frame of its request.
/// </summary>
public static class Http
{
    internal const string TimeoutError = "Request timeout";
    private const int MaxResponseBytes = 20_000_000;

    private static readonly Lazy<HttpClient> Client = new(() => CreateClient(followsRedirects: true)),
        ClientWithoutRedirects = new(() => CreateClient(followsRedirects: false));

    private static readonly PerGame<ConcurrentDictionary<HttpRequest, Task<HttpResponse>>> PendingResponses = new(static () =>
        new(ReferenceEqualityComparer.Instance)
    );
    private static readonly List<(string Prefix, Func<HttpRequest, HttpResponse?> GetResponse, bool WorksOffline)> LocalServers = [];

    /// <summary>
    /// Adds a server inside the game for all URLs with a prefix. If several prefixes match, the first server wins. A null response
    /// simulates a server that never responds.
    /// </summary>
    /// <param name="getResponse">Called on the game's thread.</param>
    /// <param name="worksOffline">True if the server also responds without a network connection, because it is part of the game.</param>
    public static void AddLocalServer(string urlPrefix, Func<HttpRequest, HttpResponse?> getResponse, bool worksOffline = false)
    {
        // The servers are added again each time the game restarts in this process, so existing ones are skipped.
        if (!LocalServers.Contains((urlPrefix, getResponse, worksOffline)))
            LocalServers.Add((urlPrefix, getResponse, worksOffline));
    }

    public static async Task<HttpResponse> Send(HttpRequest request, CancellationToken cancellationToken = default)
    {
        var response = GetResponse(request);
        PendingResponses.Value[request] = response;
        try
        {
            await Async.WaitForNextFrame(cancellationToken);
            var hasArrived = await Async.WaitUntil(() => response.IsCompleted, request.TimeoutSeconds, cancellationToken);
            return hasArrived ? await response : CreateFailedResponse(TimeoutError);
        }
        finally
        {
            PendingResponses.Value.TryRemove(request, out _);
        }
    }

    public static void WaitForResponsesOnQuit(double timeoutSeconds, params string[] urlEndings)
    {
        // In virtual time, requests are sent synchronously, so there is nothing to wait for.
        if (BackgroundJobs.RunsJobsOnCallingThread)
            return;
        var responses = PendingResponses
            .Value.Where(pending => urlEndings.Any(ending => pending.Key.Url.EndsWith(ending, StringComparison.Ordinal)))
            .Select(pending => pending.Value);
        Task.WhenAny(Task.WhenAll(responses), Task.Delay(TimeSpan.FromSeconds(timeoutSeconds))).Wait();
    }

    /// <summary>Returns a response that arrived during <see cref="WaitForResponsesOnQuit"/>, or null.</summary>
    public static HttpResponse? FindResponseReceivedOnQuit(HttpRequest request) =>
        PendingResponses.Value.GetValueOrDefault(request) is { IsCompletedSuccessfully: true } answer ? answer.Result : null;

    internal static void RemoveLocalServers() => LocalServers.Clear();

    private static async Task<HttpResponse> GetResponse(HttpRequest request)
    {
        try
        {
            var localServer = LocalServers.Find(server => request.Url.StartsWith(server.Prefix, StringComparison.Ordinal));
            var hasFoundLocalServer = localServer != default;
            if (hasFoundLocalServer)
            {
                var canRespond = Device.IsOnline || localServer.WorksOffline;
                return canRespond ? await SimulateResponseDelay(localServer.GetResponse(request)) : CreateFailedResponse("No connection");
            }
            var needsInternet = !new Uri(request.Url).IsLoopback;
            if (needsInternet && !Device.IsOnline)
                return CreateFailedResponse("No connection");
            var isInternetSimulated = App.UsesVirtualTime;
            if (needsInternet && isInternetSimulated)
                return CreateFailedResponse("Cannot resolve destination host");
            var transfer = Task.Run(() => SendOverNetwork(request));
            // In virtual time, the request is sent synchronously. Otherwise this method may continue on any thread, because no frames are
            // played while the game closes.
            var mustSendSynchronously = BackgroundJobs.RunsJobsOnCallingThread;
            return mustSendSynchronously ? transfer.GetAwaiter().GetResult() : await transfer.ConfigureAwait(false);
        }
        catch (Exception failure)
        {
            return CreateFailedResponse(failure is OperationCanceledException ? TimeoutError : failure.Message);
        }
    }

    private static async Task<HttpResponse> SimulateResponseDelay(HttpResponse? response)
    {
        response ??= await SimulateMissingResponse();
        if (response.SimulatedDelaySeconds > 0)
            await Async.DelayInRealTime(response.SimulatedDelaySeconds);
        return response;

        // Returns a task that never completes.
        static Task<HttpResponse> SimulateMissingResponse() => new TaskCompletionSource<HttpResponse>().Task;
    }

    // Sends a request without blocking a thread until the response arrives.
    private static async Task<HttpResponse> SendOverNetwork(HttpRequest request)
    {
        using var message = CreateRequestMessage(request);
        using var timeout = new CancellationTokenSource(TimeSpan.FromSeconds(request.TimeoutSeconds));
        var client = request.FollowsRedirects ? Client.Value : ClientWithoutRedirects.Value;
        using var reply = await client.SendAsync(message, timeout.Token);
        var bytes = await reply.Content.ReadAsByteArrayAsync(timeout.Token);
        return CreateResponse(reply, bytes);
    }

    private static HttpRequestMessage CreateRequestMessage(HttpRequest request)
    {
        var message = new HttpRequestMessage(new HttpMethod(request.Method), request.Url);
        if (request.Body is not null)
            message.Content = new StringContent(request.Body, Encoding.UTF8, request.ContentType);
        foreach (var (name, value) in request.Headers)
            message.Headers.TryAddWithoutValidation(name, value);
        return message;
    }

    private static HttpResponse CreateResponse(HttpResponseMessage reply, byte[] bytes)
    {
        var text = Encoding.UTF8.GetString(bytes).TrimStart('\uFEFF');
        var response = new HttpResponse((int)reply.StatusCode, text, reply.IsSuccessStatusCode ? null : reply.ReasonPhrase)
        {
            Bytes = bytes,
        };
        foreach (var (name, values) in reply.Headers)
            response.Headers[name] = string.Join(",", values);
        return response;
    }

    private static HttpClient CreateClient(bool followsRedirects) =>
        new(new SocketsHttpHandler { AutomaticDecompression = System.Net.DecompressionMethods.All, AllowAutoRedirect = followsRedirects })
        {
            MaxResponseContentBufferSize = MaxResponseBytes,
        };

    private static HttpResponse CreateFailedResponse(string reason) => new(0, Error: reason);
}
