namespace RibbonRoom;

/// <summary>The saved state of the feature's current event run.</summary>
/// <param name="EndTimeMs">The end that was announced to the player; 0 if the player has won everything.</param>
public readonly record struct EventRun(long EndTimeMs, bool HasPlayerJoined, bool WasEndPopupShown)
{
    public bool IsEndPopupDue => HasPlayerJoined && !WasEndPopupShown && DateUtils.GetCurrentUnixMilliseconds() >= EndTimeMs;
}

/// <summary>
/// A feature that runs for a limited time. A player who has joined an event run can play until its announced end, even if the calendar, the
/// required level or the config changes. Then <see cref="FeatureManager.EndEvent"/> claims the remaining rewards and shows the end popup
/// with them. Icons and popups call it, too, instead of ending an event run themselves.
/// </summary>
public interface IEventRunHandler
{
    /// <summary>The current event run. Read in every frame.</summary>
    EventRun EventRun { get; }

    bool CanShowEndPopup => !CurrentGame.IsEventBoardScreenSelected;

    /// <summary>
    /// Claims all rewards that the player has earned but not claimed. A second call returns no rewards. A season pass and a card album claim
    /// nothing here: in their end popups, the player takes the remaining rewards one after the other, or spends the remaining stars.
    /// </summary>
    GrantedRewards ClaimRemainingRewards() => new([]);

    /// <summary>If this opens a popup, the next event run starts after the popup was closed.</summary>
    void ShowEndPopup(GrantedRewards remainingRewards)
    {
        if (remainingRewards.Rewards.Count > 0)
            remainingRewards.ShowThenFly(new() { TitleKey = "key_offer_gifts_arrive" });
    }
}
