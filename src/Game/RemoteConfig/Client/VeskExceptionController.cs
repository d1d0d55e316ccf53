namespace VevazAzovaz.RemoteConfig;

/// <summary>Turns the SDK's failures into analytics events. Those from before analytics has started go out after the next one.</summary>
public class VeskExceptionController : IVeskExceptionLogger
{
    private readonly List<FirebaseEvent.GenericErrorEvent> _waiting = [];

    public VeskExceptionController() => VeskExceptionHandler.Initialize(this);

    public void LogFirebaseEvent(VeskSDKErrorName errorName, string message, int code)
    {
        var report = new FirebaseEvent.GenericErrorEvent($"{errorName}", "vesk", message, code);
        FirebaseEvent.GenericErrorEvent[] due;
        lock (_waiting)
        {
            if (SDKController.Instance?.FirebaseController is not { FirebaseStatus: FirebaseStatus.INIT_SUCCESS })
            {
                _waiting.Add(report);
                return;
            }
            due = [report, .. _waiting];
            _waiting.Clear();
        }
        foreach (var one in due)
            EventBus<FirebaseEvent.GenericErrorEvent>.Raise(one);
    }
}
