using static VevazAzovaz.Backend.ApiModels;

namespace VevazAzovaz.Backend;

/// <summary>The backend's client. Every failure is answered with nothing.</summary>
public sealed partial class MasterApiController
{
    private const float TimeoutSeconds = 7;

    private static readonly LocalBackend Local = new();

    /// <summary>Whether the player's record goes to a server.</summary>
    public static bool HasBackend => DezovGameConfig.Instance.BackendAddress != "";

    /// <summary>Found anew for each request: the settings may change in between.</summary>
    public static IBackend Backend => HasBackend ? new RemoteBackend(DezovGameConfig.Instance.BackendAddress) : Local;

    public static bool IsUseNewLeaderboard() =>
        VeskClient.GetFeatureValue<VeskModelMainConfig>(Features.KeyMainConfig)?.use_new_leaderboard == true;

    public Task<DataSaveResponse?> SendDataSaveRequest(DataSaveRequest request, CancellationToken life) =>
        Post<DataSaveResponse>("/user/save", request, life);

    public Task<DataSaveResponse?> SendSocialStatusChangeRequest(DataSaveRequest request, bool isLogout, CancellationToken life) =>
        Post<DataSaveResponse>(isLogout ? "/user/social/logout" : "/user/social/login", request, life);

    public async Task<bool> ClearDataSaveRequest(DataSaveRequest request, CancellationToken life) =>
        await Post<ClearSaveResponse>("/user/clear", request, life) is { is_success: true };

    private static async Task<T?> Post<T>(string endpoint, DataSaveRequest request, CancellationToken life)
        where T : class
    {
        var message = new HttpRequest(endpoint, "POST", JsonUtils.ForceSerializeToJson(request))
        {
            Headers = { ["KDW"] = request.GetX() },
            TimeoutSeconds = TimeoutSeconds,
        };
        var response = await Backend.Send(message, life);
        if (response.IsSuccess)
            return JsonUtils.Deserialize<T>(response.Text);
        LogManager.LogWarning($"SendDataSaveRequest exception: {endpoint} {response.Status} {response.Error}");
        return null;
    }
}
