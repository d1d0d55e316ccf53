/*
 * Holds the state and the reward helpers that the controllers for the kinds of board share.
 * Initialize stores the board; subclasses then react to level, XP and popup events, and
 * ProcessLevelUpdateUI ends the cycle by clearing NewLevelData and IsLevelUp. The Grant helpers
 * write to the current player, so CurrentGame.Player must be set before they run.
 */
namespace RibbonRoom;

/// <summary>Carries out the level-ups of one kind of board.</summary>
public abstract class BaseXPController(CancellationToken life)
{
    protected CancellationToken Life => life;
    protected BoardData BoardData { get; private set; } = null!;
    protected static BoardEntity BoardEntity => CurrentGame.Player!;
    protected static UserEntity User => BoardEntity.User;

    /// <summary>The new level's row, from the dismissal of its chest until the bar shows it.</summary>
    protected LevelItem? NewLevelData { get; set; }

    protected bool IsLevelUp { get; set; }

    public virtual void Initialize(LevelItem levelItem, BoardData boardData, EventEntity? eventEntity) => BoardData = boardData;

    public abstract void ProcessLevelUpdateEntity(EntityUpdateEvent.LevelUpdateEntity e);

    public abstract void ProcessXPUpdate(EntityUpdateEvent.LevelXPUpdate e);

    public abstract void DismissLevelUpPopup(CanvasEvent.DismissLevelUpPopup e);

    public virtual void ProcessLevelUpdateUI()
    {
        if (NewLevelData == null)
            return;
        NewLevelData = null;
        IsLevelUp = false;
    }

    /// <summary>
    /// A null reward grants nothing. An item with amount 0 still counts as one, and the trigger
    /// ends in the level passed in, so level 4 reports "_4".
    /// </summary>
    protected static void GrantItems(LevelUpReward? reward, int level)
    {
        var trigger = $"{ReportEvent.TriggerPrefix.LevelUp.Value}_{level}";
        foreach (var item in reward?.Rewards ?? [])
            User.Win(item.ItemSet, item.ItemLevel, trigger, Math.Max(1, item.Amount));
    }

    /// <summary>And unlimited energy.</summary>
    public static void GrantBoosters(LevelUpReward? reward, string trigger)
    {
        // A null reward looks up level 0, and a level missing from the table yields the default 0,
        // which the pattern rejects, so no time is added.
        if (CurrentGame.MainBoard.UnlimitedEnergyDurationByLevel.GetValueOrDefault(reward?.UnlimitedEnergyLevel ?? 0) is > 0 and var duration)
            BoardEntity.AddUnlimitedEnergyDuration(duration);
        foreach (var booster in reward?.Boosters ?? [])
        {
            // Tops up boosters the player already has an entry for; an unknown ID is skipped, not
            // added.
            if (User.Boosters.Exists(owned => owned.ID == booster.ID))
                User.ChangeBooster(booster.ID, booster.Amount, trigger);
        }
    }

    protected async Task PlayItemTaskRewardAnimation()
    {
        await UpdateRewardArea();
        SoundRaiser.Raise(SoundController.Sounds.RewardControllerArrival);
    }

    /// <summary>Lets the won-items area take in an item as though it had flown there.</summary>
    protected async Task UpdateRewardArea()
    {
        // The two awaited frames keep start and end apart, so the area spends time in its started
        // state.
        EventBusRaiser.RewardAnimationStatusChange(isStart: true);
        await Async.NextFrame(Life);
        await Async.NextFrame(Life);
        EventBusRaiser.RewardAnimationStatusChange(isStart: false);
    }
}
