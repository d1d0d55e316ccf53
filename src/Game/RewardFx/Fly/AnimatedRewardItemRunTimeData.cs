namespace RibbonRoom;

/// <summary>The requests of ordinary reward flights. They are values: whoever hands one on hands on a copy.</summary>
public static class AnimatedRewardItemRunTimeData
{
    /// <summary>A set of rewards to fly, and the flags all its flights share.</summary>
    public struct MainRewardAnimationsRunTimeData
    {
        public List<RewardData>? rewardDataList;
        public string? packageID;
        public bool isForceAsItem;
        public SingleAnimatedRewardRunTimeData singleRunTimeData;
        public bool PreventFocusToRewardArea;
    }

    /// <summary>One flight: what it carries, where to, and what follows when its set has landed.</summary>
    public struct SingleAnimatedRewardRunTimeData
    {
        public RewardData rewardData;
        public Node? target;

        /// <summary>The size of the reward's tier, and the reward's place in it counted from 1.</summary>
        public int count,
            i;
        public float delay;
        public BoardData? boardData;
        public bool meta;
        public bool last;
        public bool lastCollectable;
        public bool isPrizeWheel;
        public bool inputActiveEnd;
        public bool levelUp;
        public bool bundle;
        public bool waitingAnimations;
        public bool newItemBox;
        public bool isEvent;
        public int amount;
        public bool lastInTier;
        public bool isExtraTaskItem;
        public bool isGoingLevelUp;
        public LocationHandler? locationHandler;

        public readonly bool isEventLevelUp => isEvent && levelUp;
    }
}
