namespace RibbonRoom;

/// <summary>
/// The services of the platform that the game was built for. A build for another platform sets its services before the game starts. They
/// stay connected when the game restarts in the same process.
/// </summary>
public sealed class PlatformServices
{
    public PlatformServices()
    {
        PaymentStore = new(
            () =>
                PaymentStoreFactory?.Invoke()
                ?? new LocalPaymentStore(AppSettings.Get(LocalPaymentStore.PaymentStoreSettingName) != "none"),
            IAPController.SubscribeToStoreEvents
        );
        AdNetwork = new(() => AdNetworkFactory?.Invoke() ?? new LocalAdNetwork(), AdController.SubscribeToNetworkEvents);
    }

    public static PlatformServices Current { get; set; } = new();

    /// <summary>Creates the store that takes real money. If this is null, the demo store takes its place.</summary>
    public Func<IPaymentStore>? PaymentStoreFactory { get; set; }

    /// <summary>Creates the ad network. If this is null, the game's own short scenes take the place of ads.</summary>
    public Func<IAdNetwork>? AdNetworkFactory { get; set; }

    /// <summary>Creates the service that receives the reports about play.</summary>
    public Func<IAnalyticsService?>? AnalyticsServiceFactory { get; set; }

    public Func<IAdAttributionService>? AttributionServiceFactory { get; set; }

    /// <summary>Shows the platform's login. Returns the player's identity, or null if the player canceled.</summary>
    public Func<AuthType, Task<PlatformUser?>>? LoginFunction { get; set; }

    internal PlatformPlugin<IPaymentStore> PaymentStore { get; }

    internal PlatformPlugin<IAdNetwork> AdNetwork { get; }

    internal NotificationManager NotificationManager { get; } = new(new());
}
