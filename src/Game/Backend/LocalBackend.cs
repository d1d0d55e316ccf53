namespace RibbonRoom;

/// <summary>Without a backend's address the town lives on this machine, and is there offline too.</summary>
public sealed class LocalBackend : IBackend
{
    private readonly LocalServer _town = LocalServer.OfThisMachine(isHerOwn: true);
    private readonly Lock _turn = new();

    public bool IsConnected => true;

    /// <summary>The town writes to the disk, which no frame should wait for. It answers one request after the other.</summary>
    public Task<HttpResponse> Send(HttpRequest request, CancellationToken life = default) =>
        BackgroundJobs.Run(() =>
        {
            try
            {
                lock (_turn)
                    return _town.Answer(request);
            }
            catch (Exception failure)
            {
                LogManager.LogWarningToAll($"The town does not answer {request.Url.Split('?')[0]}: {failure.Message}");
                return new HttpResponse(0, Error: failure.Message);
            }
        });

    /// <summary>For trying out what the town looks like after some time.</summary>
    internal void Age(string id, int days)
    {
        lock (_turn)
            _town.Age(id, days);
    }

    internal void Post(string id, CouponDTO coupon)
    {
        lock (_turn)
            _town.Post(id, coupon);
    }
}
