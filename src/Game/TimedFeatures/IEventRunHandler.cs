namespace RibbonRoom;

/// <summary>What the record knows of the turn that a feature is in.</summary>
/// <param name="End">As the player was told; 0 once all is won.</param>
/// <param name="IsClosed">The goodbye has been said.</param>
public readonly record struct EventRun(long End, bool IsJoined, bool IsClosed)
{
    public bool IsGoodbyeDue => IsJoined && !IsClosed && DateUtils.CurrentMillisecond() >= End;
}

/// <summary>
/// A feature that ends. Who has joined plays to the end that she was told, whatever calendar, level and switch say meanwhile. Then
/// <see cref="MasterFeatureHandler.SayGoodbyes"/> claims for her what she left, and the goodbye tells of it in the same breath.
/// </summary>
public interface IEventRunHandler
{
    /// <summary>Asked in every frame.</summary>
    EventRun Turn { get; }

    bool CanSayGoodbye => !CurrentGame.IsEventScreen;

    /// <summary>Claims what is left, just as her taps would. A second call finds nothing.</summary>
    GrantedRewards Settle();

    /// <summary>May open a popup; the next turn begins when it has closed.</summary>
    void SayGoodbye(GrantedRewards paid)
    {
        if (paid.Prizes.Count > 0)
            paid.Show(new() { Title = "key_offer_gifts_arrive" });
    }
}
