/*
 * Passes SDK errors to analytics, depending on the Firebase status at each call. While Firebase is
 * waiting, reports are queued; if its start failed, the queue and the new report are dropped;
 * after success, the next error also sends the queue.
 */
namespace VevazAzovaz.RemoteConfig;

/// <summary>Reports the SDK's failures. Those from before the reports have started go out after the next one.</summary>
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
            var status = SDKController.Instance?.FirebaseController.FirebaseStatus ?? FirebaseStatus.WAITING;
            if (status == FirebaseStatus.INIT_FAILED)
                _waiting.Clear();
            else if (status == FirebaseStatus.WAITING)
                _waiting.Add(report);
            if (status != FirebaseStatus.INIT_SUCCESS)
                return;
            due = [report, .. _waiting];
            _waiting.Clear();
        }
        // Raised from a copy after the lock is released, so that slow listeners don't block other
        // threads that log errors.
        foreach (var one in due)
            EventBus<FirebaseEvent.GenericErrorEvent>.Raise(one);
    }
}
