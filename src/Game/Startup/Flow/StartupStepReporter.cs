/*
 * Reports the startup steps to the loading bar, the log and the event bus. SetStepState stores a
 * start through StartStep or measures the time since it at the finish, and ReportStep sends the
 * result. The flag that ends the reports belongs to the program session, so a new reporter in the
 * same session updates only the loading bar.
 */
namespace RibbonRoom;

/// <summary>The steps in which the game starts. The number of a step is also its rank in reports.</summary>
public enum StartupStep
{
    None,
    SplashSceneStart,
    MasterInitialize,
    SendDataSave,
    VeskGetFeatures,
    VeskWaitAppsflyer,
    VeskCalculateFeatures,
    MainSceneWaitAddressable,
    BoardInit,
    CloseSplash,
    AppTrackingIOS,
}

public enum StartupStepState
{
    None,
    Start,
    Finish,
}

public sealed partial class StartupStepReporter
{
    /// <summary>
    /// Start times stay here after a finish, so a repeated finish is reported again, measured from
    /// the same start.
    /// </summary>
    private readonly Dictionary<StartupStep, long> _stepStartTimes = [];

    private static long NowMs => DateUtils.GetCurrentUnixMilliseconds();

    public void SetStepState(StartupStep step, StartupStepState state)
    {
        if (state == StartupStepState.Start)
            StartStep(step, NowMs);
        else if (state == StartupStepState.Finish && _stepStartTimes.TryGetValue(step, out var start))
            ReportStep(step, state, NowMs - start);
    }

    public void StartStep(StartupStep step, long startTimeMs)
    {
        _stepStartTimes[step] = startTimeMs;
        ReportStep(step, StartupStepState.Start, 0);
    }

    public void ReportStep(StartupStep step, StartupStepState state, long durationMs)
    {
        // Comes before the check below, so the loading bar still learns of steps after the reports
        // have stopped.
        GameRoot.Instance?.SplashScreen?.LoadingBar.ShowStartupStep(step, state);
        if (CurrentGame.ProgramSession.AreStartupStepsReported)
            return;
        LogManager.Log(
            $"SessionStartFunnel Info Status: {step} Rank: {(int)step} State: {state} StepDurationMs: {durationMs} current ms: {NowMs}"
        );
        EventBus<AnalyticsEvents.StartupStepChanged>.Raise(new(step, (int)step, state, durationMs));
    }

    public void StopReportingSteps() => CurrentGame.ProgramSession.AreStartupStepsReported = true;
}
