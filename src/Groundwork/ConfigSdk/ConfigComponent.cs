namespace ConfigSdk;

/// <summary>Gives the SDK's clock and event collector their frames and pause notices. Only a scene that uses them needs it.</summary>
public class ConfigComponent : Component, IAppListener
{
    public void OnApplicationPause(bool paused)
    {
        if (paused)
        {
            TimeCorrectionService.Active?.SaveSessionTimeData();
            EventCollectorService.OnPause();
        }
        else
        {
            TimeCorrectionService.Active?.SyncTime();
        }
    }

    protected override void OnCreate() => Node.Persistent = true;

    protected override void Update() => TimeCorrectionService.Active?.OnUpdate(Time.RealDelta);
}
