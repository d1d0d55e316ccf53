using static RibbonRoom.TutorialStepId;

namespace RibbonRoom;

// Calculates how long ago the board was last played, and updates the spawners' hints and marks.
public partial class BoardController
    : IEventReceiver<BoardEvents.AppPauseChanged>,
        IEventReceiver<BoardEvents.SpawnerStateChanged>,
        IEventReceiver<ScreenEvents.ClickedOutsideUndoButton>
{
    /// <summary>The time when this board was last played. It is read first, because the running board overwrites the stored time.</summary>
    private long _boardLastPlayedTimeMs;

    /// <summary>True while auto spawners neither produce items nor recharge.</summary>
    public bool AreAutoSpawnersBlocked { get; private set; }

    /// <summary>
    /// The time from which a spawner recharges if an older save lacks the time of its next recharge: the current time or, while the board
    /// loads, the time when the player left the board.
    /// </summary>
    public long DefaultRechargeStartTimeMs =>
        IsInitialized ? DateUtils.GetCurrentUnixMilliseconds() : Math.Min(DateUtils.GetCurrentUnixMilliseconds(), _boardLastPlayedTimeMs);

    public void BlockAutoSpawners() => AreAutoSpawnersBlocked = true;

    public void UnblockAutoSpawners() => AreAutoSpawnersBlocked = false;

    public void OnEvent(ScreenEvents.ClickedOutsideUndoButton e) => UnblockAutoSpawners();

    public void RegisterSpawner(ItemController item)
    {
        if (!_spawners.Contains(item))
            _spawners.Add(item);
    }

    public void OnEvent(BoardEvents.SpawnerStateChanged e) => UpdateSpawnerIndicators();

    private void UpdateSpawnerIndicators()
    {
        foreach (var position in _positions)
            if (position.Item is { } item && item.IsSpawner())
                item.UpdateSpawnerIndicators();
    }

    public void OnEvent(BoardEvents.AppPauseChanged e)
    {
        try
        {
            if (!e.IsPaused && IsInitialized)
                ResumeUnlimitedEnergyIfPossible(e.IsAdOpen);
        }
        catch (Exception exception)
        {
            LogManager.LogFailedAction("exception in app resume", exception);
        }
        if (!e.IsPaused)
            SavePlayerDataInNextFrame().FireAndForget();
    }

    protected override void UpdateWhilePlaying() => StartSpawnerHintAnimations();

    protected override void UpdateDuringTutorial() => UpdateSpawnersDuringTutorial();

    private void UpdateSpawnersDuringTutorial()
    {
        if (IsEventBoard)
            return;
        switch (ActiveTutorialStepId)
        {
            case < FirstSpawner:
                HideSpawnerParticles();
                break;
            case FirstSpawner or MergeComb:
                StartSpawnerHintAnimations();
                break;
            case < WelcomeHome:
            case FirstJelly or UseScissors or UseWand or UseCharger or UseDart:
                // These steps do not ask the player to use a spawner.
                break;
            default:
                StartSpawnerHintAnimations();
                break;
        }
    }

    private void HideSpawnerParticles()
    {
        foreach (var spawner in _spawners)
            if (spawner.ItemEffectsController.IsSpawnerParticleActive)
                spawner.ItemEffectsController.HideSpawnerParticle();
    }

    private async Task SavePlayerDataInNextFrame()
    {
        LogManager.Log("Saved after the game was resumed");
        await Async.WaitForNextFrame(GameRoot.DestroyToken);
        SavePlayerData();
    }

    /// <summary>
    /// Resumes unlimited energy, whose time was paused, unless an ad is open, rewards are flying, or an open popup will resume it.
    /// </summary>
    private static void ResumeUnlimitedEnergyIfPossible(bool isAdOpen)
    {
        if (!GameRoot.IsUnlimitedEnergyPaused || isAdOpen || GameRoot.AreRewardsFlying())
            return;
        var willPopupStartIt = PopupManager.GetActivePopups().Exists(popup => popup.CanContainUnlimitedEnergyReward);
        if (!willPopupStartIt)
            GameRoot.ResumeUnlimitedEnergy();
    }

    private void LogTimeSinceBoardLastPlayed(bool isNewBoard)
    {
        var absenceMs = isNewBoard ? 0 : Math.Max(0, DateUtils.GetCurrentUnixMilliseconds() - _boardLastPlayedTimeMs);
        var occasion = isNewBoard ? "new creation" : $"{BoardData.Label} update offline gain {absenceMs / 1000} sec";
        LogManager.Log($"Spawner Charge Calculation Seconds Passed {absenceMs / 1000} in loadboard {occasion}");
        LogManager.Log($"offline millisecond passed board init {BoardData.Label}: {absenceMs}");
    }

    /// <summary>Starts the hint animations of all spawners at the same time, once all previous ones have ended.</summary>
    private void StartSpawnerHintAnimations()
    {
        if (_spawners.Exists(static spawner => spawner.ItemRuntimeData.IsSpawnerHintPlaying))
            return;
        foreach (var spawner in _spawners)
        {
            if (!ItemChainManager.IsItemSetArchived(spawner.Entity.SetID))
                spawner.TryStartSpawnerHint();
            spawner.UpdateSpawnerIndicators();
        }
    }
}
