namespace RibbonRoom;

/// <summary>The server side of the game, or what answers in its place. Both speak the same wire format.</summary>
public interface IBackend
{
    /// <summary>Whether a request can be answered now.</summary>
    bool IsConnected { get; }

    /// <summary>Never throws: status 0 means that no answer came.</summary>
    /// <param name="request">Its address is a path, such as "/user/save".</param>
    /// <param name="cancellationToken">Ends the wait, not the request.</param>
    Task<HttpResponse> Send(HttpRequest request, CancellationToken cancellationToken = default);
}

/// <summary>A backend at an address. What identifies the player goes nowhere else, and never in the clear over a network.</summary>
public sealed class RemoteBackend(string address) : IBackend
{
    public bool IsConnected => Device.IsOnline || IsOnThisMachine;

    private bool IsOnThisMachine => Uri.TryCreate(address, UriKind.Absolute, out var uri) && uri.IsLoopback;

    public Task<HttpResponse> Send(HttpRequest request, CancellationToken cancellationToken = default) =>
        IsOnThisMachine || address.StartsWith("https://", StringComparison.OrdinalIgnoreCase)
            ? Http.Send(request with { Url = address + request.Url, FollowsRedirects = false }, cancellationToken)
            : Task.FromResult(new HttpResponse(0, Error: "The backend's address must begin with https://"));
}
