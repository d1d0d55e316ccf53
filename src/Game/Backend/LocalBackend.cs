namespace RibbonRoom;

/// <summary>Without a backend's address the town lives on this machine, and is there offline too.</summary>
public sealed class LocalBackend : IBackend
{
    private readonly LocalServer _localServer = LocalServer.CreateForDataFolder(isInsideGame: true);
    private readonly Lock _requestLock = new();

    public bool IsConnected => true;

    /// <summary>The town writes to the disk, which no frame should wait for. It answers one request after the other.</summary>
    public Task<HttpResponse> Send(HttpRequest request, CancellationToken cancellationToken = default) =>
        BackgroundJobs.Run(() =>
        {
            try
            {
                lock (_requestLock)
                    return _localServer.ProcessRequest(request);
            }
            catch (Exception failure)
            {
                LogManager.LogWarningAlways($"The town does not answer {request.Url.Split('?')[0]}: {failure.Message}");
                return new HttpResponse(0, Error: failure.Message);
            }
        });

    /// <summary>For trying out what the town looks like after some time.</summary>
    internal void MakeAccountOlder(string id, int days)
    {
        lock (_requestLock)
            _localServer.MakeAccountOlder(id, days);
    }

    internal void AddCoupon(string id, CouponDTO coupon)
    {
        lock (_requestLock)
            _localServer.AddCoupon(id, coupon);
    }
}
