using static RibbonRoom.BackendApiModels;

namespace RibbonRoom;

/// <summary>Sends requests to the backend. The methods return null if a request fails.</summary>
public sealed partial class BackendClient
{
    public const int RequestTimeoutSeconds = 7;

    /// <summary>The name of the header that contains <see cref="LeaderboardEntity.key"/> in a sign-in request.</summary>
    public const string AccountKeyHeader = "Account-Key";

    public const string PlatformLoginTokenHeader = "Platform-Token";

    /// <summary>
    /// True if the player has deleted the account. Further requests are not sent, because an uploaded save would create the account again.
    /// </summary>
    public static bool IsAccountDeleted
    {
        get => CurrentGame.ProgramSession.IsAccountDeleted;
        private set => CurrentGame.ProgramSession.IsAccountDeleted = value;
    }

    /// <summary>The current backend, which may change between two requests.</summary>
    public static IBackend CurrentBackend =>
        BackendApiConfig.IsBackendConfigured
            ? new RemoteBackend(BackendApiConfig.GetBackendUrl())
            : CurrentGame.ProgramSession.LocalBackend ??= new();

    public static bool IsConnected => !IsAccountDeleted && CurrentBackend.IsConnected;

    public async Task<SaveUploadResponse?> UploadSave(SaveUploadRequest request, CancellationToken cancellationToken) =>
        ParseResponse<SaveUploadResponse>(
            BackendApiConfig.GetSaveUploadEndpoint(),
            await SendRequestWithPlayerSave(BackendApiConfig.GetSaveUploadEndpoint(), request, cancellationToken)
        );

    public Task<SaveUploadResponse?> LinkOrUnlinkAccount(
        SaveUploadRequest request,
        bool isUnlinking,
        CancellationToken cancellationToken
    ) =>
        SendRequestAndRetryAfterSignIn<SaveUploadResponse>(
            isUnlinking ? BackendApiConfig.GetSocialLogoutEndpoint() : BackendApiConfig.GetSocialLoginEndpoint(),
            request,
            cancellationToken
        );

    public async Task<bool> DeleteAccount(SaveUploadRequest request, CancellationToken cancellationToken)
    {
        var response = await SendRequestAndRetryAfterSignIn<DeleteAccountResponse>(
            BackendApiConfig.GetAccountDeletionEndpoint(),
            request,
            cancellationToken
        );
        var isCleared = response is { is_success: true };
        LogManager.LogDebug($"ClearDataSaveRequest success {isCleared}");
        IsAccountDeleted |= isCleared;
        return isCleared;
    }

    private static Task<HttpResponse> SendRequestWithPlayerSave(
        string endpoint,
        SaveUploadRequest request,
        CancellationToken cancellationToken
    )
    {
        var gameRoot = GameRoot.Instance;
        var isLinkingAccount = endpoint == BackendApiConfig.GetSocialLoginEndpoint();
        (string, string)? loginTokenHeader = isLinkingAccount
            ? (PlatformLoginTokenHeader, gameRoot.AccountLinkController.PlatformLoginToken)
            : null;
        return SendRequest(
            endpoint,
            request,
            request.GetPasswordHash(),
            gameRoot.BackendAccountController.CurrentBackendToken,
            cancellationToken,
            loginTokenHeader
        );
    }

    /// <summary>If the backend no longer accepts the token, signs in again and repeats the request.</summary>
    private static async Task<T?> SendRequestAndRetryAfterSignIn<T>(
        string endpoint,
        SaveUploadRequest request,
        CancellationToken cancellationToken
    )
        where T : class
    {
        var response = await SendRequestWithPlayerSave(endpoint, request, cancellationToken);
        if (IsAccountRejected(response))
        {
            var isSignedIn = await GameRoot.Instance.BackendAccountController.SignInAgain();
            if (isSignedIn)
                response = await SendRequestWithPlayerSave(endpoint, request, cancellationToken);
        }
        return ParseResponse<T>(endpoint, response);
    }

    private static bool IsAccountRejected(HttpResponse response) => response.StatusCode is 401 or 404;

    private static async Task<HttpResponse> SendRequest(
        string endpoint,
        object? body,
        string passwordHash,
        string token = "",
        CancellationToken cancellationToken = default,
        (string Header, string Value)? credentialHeader = null
    )
    {
        if (IsAccountDeleted)
            return new(0, Error: "The account was deleted");
        var method = body == null ? "GET" : "POST";
        var json = body == null ? null : JsonUtils.SerializeWithRetries(body);
        var request = new HttpRequest(endpoint, method, json)
        {
            Headers = BackendApiConfig.GetBackendRequestHeaders(),
            TimeoutSeconds = RequestTimeoutSeconds,
        };
        request.Headers["KDW"] = passwordHash;
        if (token != "")
            request.Headers["Authorization"] = token;
        if (credentialHeader is (var header, var value) && value != "")
            request.Headers[header] = value;
        return await CurrentBackend.Send(request, cancellationToken);
    }

    // The text of the response and the URL's query are not logged, because they may contain the player's token and id.
    private static T? ParseResponse<T>(string endpoint, HttpResponse response)
        where T : class
    {
        if (response.IsSuccess)
        {
            LogManager.LogDebug($"Backend request success: {endpoint.Split('?')[0]}");
            return MissingValueFiller.FillMissingValues(JsonUtils.Deserialize<T>(response.Text));
        }
        LogManager.LogWarning($"Backend request failed: {endpoint.Split('?')[0]} {response.StatusCode} {response.Error}");
        return null;
    }
}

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
