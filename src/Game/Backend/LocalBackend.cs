namespace RibbonRoom;

/// <summary>The backend that is used if no backend URL is configured. It also works offline.</summary>
public sealed class LocalBackend : IBackend
{
    private readonly LocalServer _localServer = LocalServer.CreateForDataFolder(isServerInsideGame: true);
    private readonly Lock _requestLock = new();

    public bool IsConnected => true;

    /// <summary>Requests are processed one after another.</summary>
    public Task<HttpResponse> Send(HttpRequest request, CancellationToken cancellationToken = default) =>
        BackgroundJobs.Run(() =>
        {
            try
            {
                lock (_requestLock)
                    return _localServer.RespondToRequest(request);
            }
            catch (Exception failure)
            {
                LogManager.LogWarningAlways($"The local server did not respond to {request.Url.Split('?')[0]}: {failure.Message}");
                return new HttpResponse(0, Error: failure.Message);
            }
        });

    /// <summary>Makes the player's account older, so that testers can see the bots progress.</summary>
    internal void BackdateAccountCreation(string id, int days)
    {
        lock (_requestLock)
            _localServer.BackdateAccountCreation(id, days);
    }

    internal void AddCoupon(string id, CouponDTO coupon)
    {
        lock (_requestLock)
            _localServer.AddCoupon(id, coupon);
    }
}
