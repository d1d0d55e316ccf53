namespace RibbonRoom;

/// <summary>The level table, and the levels that bring a discovery box.</summary>
public class BalanceLevelRewardConfigModel : RemoteConfig<BalanceLevelRewardConfigModel>
{
    protected override string ConfigName => ItemChainConfigVariant.GetConfigName("default_level_reward_config");

    /// <summary>New players wait for the first chest, and later for what the boxes bring.</summary>
    protected override bool IsComplete =>
        LevelData.LevelItems is [{ LevelUpReward: not null }, ..] && DiscoveryBoxConfig.DiscoveryRewardList.Count > 0;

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
        private const int LastLevelBeforeCameraBox = 9;

        public int StartLevel;

        [RequiredContent("nothing new ever opens")]
        public List<DiscoveryRewardItemModel> DiscoveryRewardList = [];

        /// <summary>The boxes of this player: whoever had passed the camera's level before the boxes came gets none for it.</summary>
        [JsonIgnore]
        public List<DiscoveryRewardItemModel> AvailableDiscoveryRewards
        {
            get
            {
                var hadPassedCameraLevel = ItemChainConfigVariant.LevelAtItemChainRelease > LastLevelBeforeCameraBox;
                if (!hadPassedCameraLevel)
                    return DiscoveryRewardList;
                var cameraReward = DiscoveryRewardList.Find(reward => reward.ItemSetID == ItemSetIDs.CameraDiscoveryBox);
                return DiscoveryRewardList.FindAll(reward => reward != cameraReward);
            }
        }

        /// <summary>One box and the player level that brings it.</summary>
        public class DiscoveryRewardItemModel
        {
            public int RewardLevel;

            [RequiredContent("it brings nothing new")]
            public int ItemSetID;
            public int ItemLevel;
        }
    }
}
