using static VevazAzovaz.Backend.ApiModels;

namespace VevazAzovaz.Backend;

/// <summary>The backend's client. Every failure is answered with nothing; without a backend this machine tells time and country.</summary>
public sealed partial class MasterApiController
{
    private const float TimeoutSeconds = 7;

    public static bool HasBackend => DezovGameConfig.Instance.BackendAddress != "";

    public static bool IsUseNewLeaderboard() =>
        VeskClient.GetFeatureValue<VeskModelMainConfig>(Features.KeyMainConfig)?.use_new_leaderboard == true;

    public async Task<DataSaveResponse?> SendDataSaveRequest(DataSaveRequest request, CancellationToken life) =>
        HasBackend
            ? await Post<DataSaveResponse>("/user/save", request, life)
            : new() { time = DateUtils.TotalMilliseconds(Device.UtcNow), country = Device.Country };

    public async Task<DataSaveResponse?> SendSocialStatusChangeRequest(DataSaveRequest request, bool isLogout, CancellationToken life) =>
        HasBackend ? await Post<DataSaveResponse>(isLogout ? "/user/social/logout" : "/user/social/login", request, life) : null;

    /// <summary>Without a backend nothing was ever uploaded, so nothing is left there.</summary>
    public async Task<bool> ClearDataSaveRequest(DataSaveRequest request, CancellationToken life) =>
        !HasBackend || await Post<ClearSaveResponse>("/user/clear", request, life) is { is_success: true };

    private static async Task<T?> Post<T>(string endpoint, DataSaveRequest request, CancellationToken life)
        where T : class
    {
        var message = new HttpRequest(DezovGameConfig.Instance.BackendAddress + endpoint, "POST", JsonUtils.ForceSerializeToJson(request))
        {
            Headers = { ["KDW"] = request.GetX() },
            TimeoutSeconds = TimeoutSeconds,
        };
        var response = await Http.Send(message, life);
        if (response.IsSuccess)
            return JsonUtils.Deserialize<T>(response.Text);
        LogManager.LogWarning($"SendDataSaveRequest exception: {endpoint} {response.Status} {response.Error}");
        return null;
    }
}
