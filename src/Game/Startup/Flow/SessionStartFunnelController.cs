/*
 * Turns start and finish calls for cold start steps into splash screen updates, log lines and
 * events. SetGameStatus stores the start time or computes the duration, and both paths end in
 * ForceSendGameStatusEvent. FinalizeGameStatusEvents sets a flag on the session, after which only
 * the splash screen is still updated.
 */
namespace RibbonRoom;

/// <summary>The steps of a cold start; a step's number is also its rank.</summary>
public enum GameSessionStatus
{
    /// <summary>
    /// Ranks follow from the order, so a step inserted in the middle shifts the ranks of later
    /// ones.
    /// </summary>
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

public enum GameStatusState
{
    None,
    Start,
    Finish,
}

/// <summary>Times the steps of a cold start and reports each start and finish.</summary>
public sealed partial class SessionStartFunnelController
{
    private readonly Dictionary<GameSessionStatus, long> _gameStatusStartTimes = [];

    private static long Now => DateUtils.CurrentMillisecond();

    public void SetGameStatus(GameSessionStatus status, GameStatusState state)
    {
        if (state == GameStatusState.Start)
            SetGameStatusStart(status, Now);
        else if (state == GameStatusState.Finish && _gameStatusStartTimes.TryGetValue(status, out var start))
            ForceSendGameStatusEvent(status, state, Now - start);
    }

    public void SetGameStatusStart(GameSessionStatus status, long startTime)
    {
        // The caller supplies the time, so a step may have begun before this call: with 1000 given
        // and a finish at 1750, 750 is reported.
        _gameStatusStartTimes[status] = startTime;
        ForceSendGameStatusEvent(status, GameStatusState.Start, 0);
    }

    public void ForceSendGameStatusEvent(GameSessionStatus status, GameStatusState state, long duration)
    {
        MasterController.Instance?.SplashScreen?.ShowStep(status, state);
        if (CurrentGame.Session.IsStartReported)
            return;
        LogManager.Log(
            $"SessionStartFunnel Info Status: {status} Rank: {(int)status} State: {state} StepDurationMs: {duration} current ms: {Now}"
        );
        EventBus<ReportEvent.SessionStartFunnel>.Raise(new(status, (int)status, state, duration));
    }

    public void FinalizeGameStatusEvents() => CurrentGame.Session.IsStartReported = true;
}
