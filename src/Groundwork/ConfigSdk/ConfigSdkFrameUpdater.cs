namespace ConfigSdk;

/// <summary>Updates the SDK's time service in every frame, and notifies it and the event collector when the game pauses.</summary>
public class ConfigSdkFrameUpdater : Component, IAppListener
{
    public void OnApplicationPause(bool paused)
    {
        if (paused)
        {
            TimeCorrectionService.ActiveHandler?.SaveCurrentSessionTimes();
            AnalyticsEventCollector.OnApplicationPause();
        }
        else
        {
            TimeCorrectionService.ActiveHandler?.AddPauseDurationToSessionTimes();
        }
    }

    protected override void OnCreate() => Node.SurvivesSceneChange = true;

    protected override void Update() => TimeCorrectionService.ActiveHandler?.OnUpdate(Time.RealDeltaSeconds);
}
