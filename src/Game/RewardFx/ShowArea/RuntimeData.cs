namespace RibbonRoom;

/// <summary>The request for one rewards show.</summary>
public struct RuntimeData
{
    public List<Prize> Rewards;

    /// <summary>Runs once, when the show starts to close.</summary>
    public Func<AnimMiddleActionReturn>? AdditionalClosingAnimationAction;
    public Action? AdditionalStartAction;

    /// <summary>Runs when the show's main animation has finished.</summary>
    public Action? AdditionalEndAction;
    public AnimationInfo AnimationInfo;

    /// <summary>The closing action sends the rewards on their way, so the show must not.</summary>
    public bool IsPreventRewardAnimation;
    public bool PreventAutoPopUp;
}

/// <summary>What a show plays.</summary>
public record struct AnimationInfo(
    MainAnimationType RewardShowObjectType,
    HeaderAnimationType HeaderType,
    int SkinIndex = 0,
    ICustomAnimationInfo? CustomAnimationInfo = null
);

/// <summary>How long a show waits after its closing action: seconds with the input blocked, then frames.</summary>
public record struct AnimMiddleActionReturn(float Delay = 0, int YieldCount = 0);

/// <summary>The extra data one kind of show needs.</summary>
public interface ICustomAnimationInfo;

/// <summary>The level and the texts of a level-up show.</summary>
public record struct LevelUpAnimationInfo(
    int CompletedLevel,
    string LevelUpString,
    string RewardsString,
    BoardEventCustomAnimationInfo? BoardEvent = null
) : ICustomAnimationInfo;

/// <summary>What makes a level-up that of a board week.</summary>
public record BoardEventCustomAnimationInfo(bool IsEventFinish, Sprite? Star);
