namespace RibbonRoom;

/// <summary>The server that stores saves and leaderboards, or a local replacement that understands the same requests.</summary>
public interface IBackend
{
    bool IsConnected { get; }

    /// <summary>Never throws an exception. If the backend does not respond, the returned response has status 0.</summary>
    /// <param name="request">The request. Its URL is only a path, such as "/user/save".</param>
    /// <param name="cancellationToken">Cancels only the wait for the response.</param>
    Task<HttpResponse> Send(HttpRequest request, CancellationToken cancellationToken = default);
}

/// <summary>
/// The backend at a URL. Requests contain the player's credentials, so redirects are not followed, and nothing is sent over a network
/// without encryption.
/// </summary>
public sealed class RemoteBackend(string address) : IBackend
{
    public bool IsConnected => Device.IsOnline || IsServerOnThisMachine;

    private bool IsServerOnThisMachine => Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.IsLoopback;

    public Task<HttpResponse> Send(HttpRequest request, CancellationToken cancellationToken = default) =>
        IsServerOnThisMachine || address.StartsWith("https://", StringComparison.OrdinalIgnoreCase)
            ? Http.Send(request with { Url = address + request.Url, FollowsRedirects = false }, cancellationToken)
            : Task.FromResult(new HttpResponse(0, Error: "The backend's address must begin with https://"));
}
