using Tavrel.CouponSystem.Core;

namespace VevazAzovaz.Backend;

/// <summary>Without a backend's address the town lives on this machine, and is there offline too.</summary>
public sealed class LocalBackend : IBackend
{
    private readonly TownServer _town = TownServer.OfThisMachine();

    public bool IsConnected => true;

    public Task<HttpResponse> Send(HttpRequest request, CancellationToken life = default) => Task.FromResult(_town.Answer(request));

    /// <summary>For trying out what the town looks like after some time.</summary>
    internal void Age(string id, int days) => _town.Age(id, days);

    internal void Post(string id, CouponDTO coupon) => _town.Post(id, coupon);
}
