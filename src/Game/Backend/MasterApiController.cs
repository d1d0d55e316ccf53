using static RibbonRoom.Backend.ApiModels;

namespace RibbonRoom.Backend;

/// <summary>The backend's client. Every failure is answered with nothing.</summary>
public sealed partial class MasterApiController
{
    /// <summary>In seconds.</summary>
    public const int ApiTimeout = 7;

    private static LocalBackend? _local;

    /// <summary>After a deletion nothing is sent until the game is opened anew, or the next save would bring the account back.</summary>
    public static bool IsForgotten { get; private set; }

    /// <summary>Found anew for each request: the settings may change in between.</summary>
    public static IBackend Backend => ApiConfig.HasServer ? new RemoteBackend(ApiConfig.GetBaseUrl()) : _local ??= new();

    /// <summary>Whether requests are answered now.</summary>
    public static bool IsConnected => !IsForgotten && Backend.IsConnected;

    /// <summary>The game is opened anew.</summary>
    public static void Forget() => (_local, IsForgotten) = (null, false);

    public Task<DataSaveResponse?> SendDataSaveRequest(DataSaveRequest request, CancellationToken life) =>
        PostSave<DataSaveResponse>(ApiConfig.SaveEndpoint(), request, life);

    public Task<DataSaveResponse?> SendSocialStatusChangeRequest(DataSaveRequest request, bool isLogout, CancellationToken life) =>
        PostSave<DataSaveResponse>(isLogout ? ApiConfig.SocialLogoutEndpoint() : ApiConfig.SocialLoginEndpoint(), request, life);

    public async Task<bool> ClearDataSaveRequest(DataSaveRequest request, CancellationToken life)
    {
        var isCleared = await PostSave<ClearSaveResponse>(ApiConfig.ClearEndpoint(), request, life) is { is_success: true };
        LogManager.LogDebug($"ClearDataSaveRequest success {isCleared}");
        IsForgotten |= isCleared;
        return isCleared;
    }

    private static async Task<T?> PostSave<T>(string endpoint, DataSaveRequest request, CancellationToken life)
        where T : class =>
        Read<T>(endpoint, await Send(endpoint, request, request.GetX(), MasterController.Instance.LeaderboardController.Token, life));

    private static async Task<HttpResponse> Send(
        string endpoint,
        object? body,
        string kdw,
        string token = "",
        CancellationToken life = default
    )
    {
        if (IsForgotten)
            return new(0, Error: "The account was deleted");
        var message = new HttpRequest(endpoint, body == null ? "GET" : "POST", body == null ? null : JsonUtils.ForceSerializeToJson(body))
        {
            Headers = ApiConfig.GetBaseRequestHeaders(),
            TimeoutSeconds = ApiTimeout,
        };
        message.Headers["KDW"] = kdw;
        if (token != "")
            message.Headers["Authorization"] = token;
        return await Backend.Send(message, life);
    }

    // Answers carry the player's token and queries her id, so neither is logged.
    private static T? Read<T>(string endpoint, HttpResponse response)
        where T : class
    {
        if (response.IsSuccess)
        {
            LogManager.LogDebug($"Backend request success: {endpoint.Split('?')[0]}");
            return RecordCompletion.Of(JsonUtils.Deserialize<T>(response.Text));
        }
        LogManager.LogWarning($"Backend request failed: {endpoint.Split('?')[0]} {response.Status} {response.Error}");
        return null;
    }
}
