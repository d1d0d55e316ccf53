using static VevazAzovaz.Backend.ApiModels;

namespace VevazAzovaz.Backend;

/// <summary>Without a backend this machine tells time and country. Nothing was ever uploaded, so nothing is left to delete.</summary>
public sealed class LocalBackend : IBackend
{
    public bool IsConnected => true;

    public Task<HttpResponse> Send(HttpRequest request, CancellationToken life = default) =>
        Task.FromResult(
            request.Url switch
            {
                "/user/save" => Answer(
                    new DataSaveResponse { time = DateUtils.TotalMilliseconds(Device.UtcNow), country = Device.Country }
                ),
                "/user/clear" => Answer(new ClearSaveResponse { is_success = true }),
                _ => new(404, Error: "Not found"),
            }
        );

    private static HttpResponse Answer(object record) => new(200, JsonUtils.ForceSerializeToJson(record));
}
