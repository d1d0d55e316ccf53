/*
 * Turns four screen events into download passes: each handler passes its event's type name to
 * Trigger, which looks up what is registered under that name.
 */
namespace VevazAzovaz.Downloads;

// Changes of screen are the moments at which content is fetched while the game runs.
public sealed partial class AddressableDownloader
    : IEventReceiver<CameraEvent.CameraChangedRequest>,
        IEventReceiver<AddressableEvents.Level2GreaterCameraRequest>,
        IEventReceiver<AddressableEvents.DailyChallengeCameraRequest>,
        IEventReceiver<AddressableEvents.CardCollectionCameraRequest>
{
    public void OnEvent(CameraEvent.CameraChangedRequest e)
    {
        // Without a host, neither the pass nor the running config check starts. The other three
        // handlers go straight to Trigger.
        if (!Packs.HasHost)
            return;
        Trigger(nameof(CameraEvent.CameraChangedRequest));
        Master.MasterFeatureHandler.BoardEventHandler.CheckAndDownloadRequiredRunningConfigAddressable().Forget();
    }

    public void OnEvent(AddressableEvents.Level2GreaterCameraRequest e) => Trigger(nameof(AddressableEvents.Level2GreaterCameraRequest));

    public void OnEvent(AddressableEvents.DailyChallengeCameraRequest e) => Trigger(nameof(AddressableEvents.DailyChallengeCameraRequest));

    public void OnEvent(AddressableEvents.CardCollectionCameraRequest e) => Trigger(nameof(AddressableEvents.CardCollectionCameraRequest));

    /// <summary>
    /// The spread hands RunPass its own copy of the entries, empty for an unknown name. The handler
    /// doesn't wait for the pass.
    /// </summary>
    private void Trigger(string name) => RunPass([.. _triggers.GetValueOrDefault(name) ?? []], name).Forget();
}
