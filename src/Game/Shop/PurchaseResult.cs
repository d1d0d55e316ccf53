namespace RibbonRoom;

/// <summary>The answers to taking something in the shop without money.</summary>
public static class PurchaseResult
{
    public enum GemResult
    {
        Success,
        Fail,
        FailOutOfStock,
        FailNotEnoughGem,
    }

    public enum RewardedResult
    {
        SuccessAfterRewarded,
        SuccessBeforeRewarded,
        Fail,
        FailOutOfStock,
        FailRewardedNotReady,
    }

    public enum FreeResult
    {
        Success,
        Fail,
        FailOutOfStock,
    }
}
