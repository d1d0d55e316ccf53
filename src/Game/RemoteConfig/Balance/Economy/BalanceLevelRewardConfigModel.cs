namespace VevazAzovaz.RemoteConfig;

/// <summary>The level table, and the levels that bring a discovery box.</summary>
public class BalanceLevelRewardConfigModel : RemoteRecord<BalanceLevelRewardConfigModel>
{
    protected override string Resource => NewSpawnerVariant.Of("default_level_reward_config");

    public bool UseLevelRewardJsonDirectly;
    public XPShowConfigModel XPShowConfig = new();
    public DiscoveryBoxConfigModel DiscoveryBoxConfig = new();
    public LevelData LevelData = new();

    /// <summary>Where experience points are shown.</summary>
    public class XPShowConfigModel
    {
        public bool ShowLevelProgressBar;
        public bool ShowMetaTaskPopup;
        public bool ShowBoardTask;
    }

    /// <summary>The boxes that each bring a new spawner.</summary>
    public class DiscoveryBoxConfigModel
    {
        private const int LastLevelBeforeCamera = 9;

        public int StartLevel;
        public List<DiscoveryRewardItemModel> DiscoveryRewardList = [];

        /// <summary>The boxes of this player: whoever had passed the camera's level before the boxes came gets none for it.</summary>
        [JsonIgnore]
        public List<DiscoveryRewardItemModel> DiscoveryRewardListGetter
        {
            get
            {
                if (NewSpawnerVariant.EntryLevel is not > LastLevelBeforeCamera)
                    return DiscoveryRewardList;
                var camera = DiscoveryRewardList.Find(reward => reward.ItemSetID == ItemSetIDs.CameraDiscoveryBox);
                return DiscoveryRewardList.FindAll(reward => reward != camera);
            }
        }

        /// <summary>The first level not below the given one that brings a box, else the highest; 0 without boxes.</summary>
        public int GetTargetLevel(int level)
        {
            var levels = SortedLevels();
            return levels.Count == 0 ? 0 : levels[TargetIndex(levels, level)];
        }

        /// <summary>The number of levels between the box before and the one ahead; 0 without boxes.</summary>
        public int GetMaxLevel(int level, out List<int> keyList)
        {
            keyList = SortedLevels();
            if (keyList.Count == 0)
                return 0;
            var index = TargetIndex(keyList, level);
            return keyList[index] - (index == 0 ? StartLevel : keyList[index - 1]);
        }

        private List<int> SortedLevels() => [.. DiscoveryRewardListGetter.Select(reward => reward.RewardLevel).Order()];

        private static int TargetIndex(List<int> levels, int level) => Math.Min(levels.Count(l => l < level), levels.Count - 1);

        /// <summary>One box and the player level that brings it.</summary>
        public class DiscoveryRewardItemModel
        {
            public int RewardLevel;
            public int ItemSetID;
            public int ItemLevel;
        }
    }
}
