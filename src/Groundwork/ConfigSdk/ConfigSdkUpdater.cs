namespace ConfigSdk;

/// <summary>Gives the SDK's clock and event collector their frames and pause notices. Only a scene that uses them needs it.</summary>
public class ConfigSdkUpdater : Component, IAppListener
{
    public void OnApplicationPause(bool paused)
    {
        if (paused)
        {
            TimeCorrectionService.ActiveHandler?.SaveSessionTimeData();
            EventCollectorService.OnPause();
        }
        else
        {
            TimeCorrectionService.ActiveHandler?.CatchUpAfterPause();
        }
    }

    protected override void OnCreate() => Node.SurvivesSceneChange = true;

    protected override void Update() => TimeCorrectionService.ActiveHandler?.OnUpdate(Time.RealDeltaSeconds);
}
