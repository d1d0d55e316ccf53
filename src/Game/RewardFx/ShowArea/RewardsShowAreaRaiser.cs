namespace RibbonRoom;

/// <summary>The one door to the full-screen rewards show.</summary>
public static partial class RewardsShowAreaRaiser
{
    private static MasterAnimationController Flights => MasterController.Instance!.MasterAnimationController;

    /// <summary>Shows rewards in a feature's own look, and lets the closing action send them on their way.</summary>
    /// <param name="closing">Runs exactly once, also when no show can be opened.</param>
    public static void Raise(IEnumerable<Prize> rewards, RewardsLook look, Action closing)
    {
        bool isOpen = false;
        var type = look.Figure == null ? MainAnimationType.Empty : MainAnimationType.GiftBox;
        RewardsShowAreaPresenter.Open(
            ClosedBy([.. rewards, .. look.Keepsakes], closing) with
            {
                AnimationInfo = new(type, look.Ribbon, 0, look),
                AdditionalStartAction = () => isOpen = true,
            }
        );
        if (!isOpen)
            closing();
    }

    public static void RaiseLevelUp(LevelUpRewardHandleData data, Action? additionalStartAction)
    {
        // The last piece of experience and the end of the task's flight may both ask for the same chest.
        if (RewardsShowAreaPresenter.IsLevelUpShown)
            return;
        var handler = new LevelUpRewardsHandler(data);
        RewardsShowAreaPresenter.Open(
            new RuntimeData
            {
                Rewards = handler.GetPrizes(),
                AnimationInfo = handler.GetAnimationInfo(),
                AdditionalStartAction = additionalStartAction,
                AdditionalClosingAnimationAction = handler.OnTapToContinue,
                PreventAutoPopUp = true,
            }
        );
    }

    public static void Raise(Prize prize) => RewardsShowAreaPresenter.Open(Plain([prize]));

    /// <summary>Only currencies fly afterwards: the places of items and boosters are hidden behind the shop.</summary>
    public static void Raise(ShelfSlot slot)
    {
        if (slot.Prize.Kind == GameRewardType.Collectable)
            Flights.Keep(slot.Prize);
        RewardsShowAreaPresenter.Open(Plain([slot.Prize]));
    }

    /// <summary>A show without a chest: the rewards appear by themselves under a ribbon.</summary>
    private static RuntimeData Plain(List<Prize> rewards) =>
        new()
        {
            Rewards = rewards,
            AnimationInfo = new(MainAnimationType.Empty, HeaderAnimationType.Red),
            PreventAutoPopUp = true,
        };

    private static RuntimeData ClosedBy(List<Prize> rewards, Action closing) =>
        Plain(rewards) with
        {
            IsPreventRewardAnimation = true,
            AdditionalClosingAnimationAction = () =>
            {
                closing();
                return default;
            },
        };
}
