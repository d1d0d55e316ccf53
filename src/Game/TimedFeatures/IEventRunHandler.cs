namespace RibbonRoom;

/// <summary>What the record knows of the turn that a feature is in.</summary>
/// <param name="EndTimeMs">As the player was told; 0 once all is won.</param>
/// <param name="IsEndPopupShown">The goodbye has been said.</param>
public readonly record struct EventRun(long EndTimeMs, bool IsJoined, bool IsEndPopupShown)
{
    public bool IsEndPopupDue => IsJoined && !IsEndPopupShown && DateUtils.GetCurrentMilliseconds() >= EndTimeMs;
}

/// <summary>
/// A feature that ends. Who has joined plays to the end that she was told, whatever calendar, level and switch say meanwhile. Then
/// <see cref="MasterFeatureHandler.EndFinishedEvents"/> claims for her what she left, and the goodbye tells of it in the same breath.
/// </summary>
public interface IEventRunHandler
{
    /// <summary>Asked in every frame.</summary>
    EventRun EventRun { get; }

    bool CanShowEndPopup => !CurrentGame.IsEventBoardScreenSelected;

    /// <summary>Claims what is left, just as her taps would. A second call finds nothing.</summary>
    GrantedRewards ClaimRemainingRewards();

    /// <summary>May open a popup; the next turn begins when it has closed.</summary>
    void ShowEndPopup(GrantedRewards remainingRewards)
    {
        if (remainingRewards.Rewards.Count > 0)
            remainingRewards.ShowThenFly(new() { TitleKey = "key_offer_gifts_arrive" });
    }
}
