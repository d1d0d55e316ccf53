namespace RibbonRoom;

/// <summary>How the player pays for a spin.</summary>
public enum SpinPaymentKind
{
    Nothing,
    Ad,
    Purchase,
}

public readonly record struct PrizeWheelSpin(int SpinIndex, SpinPaymentKind PaymentKind, bool IsGolden);

/// <summary>The rules of the prize wheel: which spin is available, and which reward it gives.</summary>
public sealed partial class PrizeWheelHandler : FeatureHandlerBase
{
    public const int SliceCount = 8;

    public PrizeWheelHandler(PrizeWheelConfig config)
    {
        ID = FeatureIDs.PrizeWheel;
        WheelConfig = config;
    }

    /// <summary>Null until the player's save is loaded.</summary>
    public static PrizeWheelHandler? Current => CurrentGame.Features?.GetHandler<PrizeWheelHandler>();

    public override bool IsActive => GetNextSpin() != null;

    /// <summary>Tests replace this object, because all games in the process share the original one.</summary>
    public PrizeWheelConfig WheelConfig { get; internal set; }

    public int NextSpinIndex => User.DailyJackpotSpinLevel;

    /// <summary>The index of the golden spin. It follows the spins that cost an ad.</summary>
    private static int GoldenSpinIndex => CurrentGame.Balance.RewardedAdsConfig.MaxPrizeWheelAdsPerDay;

    private static UserEntity User => CurrentGame.Player!.User;

    public override void Initialize()
    {
        IsAvailable = IsWaitingForBoardInitialization = true;
    }

    public void MarkWheelAsSeen()
    {
        if (User.SeenDailyJackpotBefore)
            return;
        User.SeenDailyJackpotBefore = true;
        User.FirstDailyJackpotOpeningMs = DateUtils.GetCurrentUnixMilliseconds();
        EventRaiser.RequestPlayerDataSave();
    }
}
