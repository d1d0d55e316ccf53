using static RibbonRoom.TutorialIndex;

namespace RibbonRoom;

// Time away from the board, and the spawners' idle life on it.
public partial class BoardController
    : IEventReceiver<BoardEvent.ApplicationPause>,
        IEventReceiver<BoardEvent.SpawnerStateChanged>,
        IEventReceiver<CanvasEvent.NonUndoClicked>
{
    /// <summary>When this board was last played. Read as it is created, because the next ticks already write the time of now.</summary>
    private long _lastPlayedAt;

    /// <summary>While set, auto spawners neither produce nor recharge.</summary>
    public bool IsAutoSpawnerWaiting { get; private set; }

    /// <summary>
    /// Older records don't say when their spawners get the next item. So, as it opens, each board credits them with the time since it was
    /// left itself.
    /// </summary>
    public long RechargesFrom => IsInitialized ? DateUtils.CurrentMillisecond() : Math.Min(DateUtils.CurrentMillisecond(), _lastPlayedAt);

    public void BlockAutoSpawners() => IsAutoSpawnerWaiting = true;

    public void ReleaseAutoSpawners() => IsAutoSpawnerWaiting = false;

    public void OnEvent(CanvasEvent.NonUndoClicked e) => ReleaseAutoSpawners();

    public void AddSpawner(ItemController item)
    {
        if (!_spawnerList.Contains(item))
            _spawnerList.Add(item);
    }

    public void OnEvent(BoardEvent.SpawnerStateChanged e)
    {
        foreach (var position in _positions)
            if (position.Item is { } item && item.IsSpawner())
                item.ArrangeSpawnerParticle();
    }

    public void OnEvent(BoardEvent.ApplicationPause e)
    {
        try
        {
            if (!e.PauseStatus && IsInitialized)
                BeginUnshownEnergy(e.IsAdsOpened);
        }
        catch (Exception exception)
        {
            LogManager.LogFailure("exception in app resume", exception);
        }
        if (!e.PauseStatus)
            SaveNextFrame().Forget();
    }

    protected override void UpdatePlayingTick() => StartSpawnerAnimations();

    protected override void UpdateTutorialTick()
    {
        if (IsEventBoard)
            return;
        var step = ActiveIndex;
        if (step < FirstSpawner)
        {
            foreach (var spawner in _spawnerList)
                if (spawner.ItemParticleController.IsSpawnerParticleActive)
                    spawner.ItemParticleController.StopSpawnerParticles();
        }
        else if (
            step is FirstSpawner or MergeComb or (>= WelcomeHome and not (FirstJelly or UseScissors or UseWand or UseCharger or UseDart))
        )
            StartSpawnerAnimations();
    }

    private async Task SaveNextFrame()
    {
        LogManager.Log("Saved as the game went on");
        await Async.NextFrame(Master.Life);
        Save();
    }

    /// <summary>Whose show has got lost begins now.</summary>
    private static void BeginUnshownEnergy(bool isAdOpen)
    {
        if (
            Master.UnlimitedEnergyCountdownPaused
            && !isAdOpen
            && !Master.IsAnimating()
            && !PopupManager.GetActivePopups().Exists(popup => popup.GrantsUnlimitedEnergy)
        )
            Master.ResumeUnlimitedEnergy();
    }

    private void LogTimeAway(bool isNew)
    {
        var away = isNew ? 0 : Math.Max(0, DateUtils.CurrentMillisecond() - _lastPlayedAt);
        var occasion = isNew ? "new creation" : $"{BoardData.Label} update offline gain {away / 1000} sec";
        LogManager.Log($"Spawner Charge Calculation Seconds Passed {away / 1000} in loadboard {occasion}");
        LogManager.Log($"offline millisecond passed board init {BoardData.Label}: {away}");
    }

    /// <summary>All spawners pulse together: none starts while another's pulse runs. A retired one no longer asks to be tapped.</summary>
    private void StartSpawnerAnimations()
    {
        if (_spawnerList.Exists(static spawner => spawner.ItemRuntimeData.SpawnerHintLock))
            return;
        foreach (var spawner in _spawnerList)
        {
            if (!ItemChainManager.IsItemArchived(spawner.Entity.SetID))
                spawner.TryStartSpawnerHint();
            spawner.ArrangeSpawnerParticle();
        }
    }
}
