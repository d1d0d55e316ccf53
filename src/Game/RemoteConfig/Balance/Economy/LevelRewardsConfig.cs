namespace RibbonRoom;

/// <summary>The player levels, and the levels at which the player gets a discovery box.</summary>
public class LevelRewardsConfig : RemoteConfig<LevelRewardsConfig>
{
    protected override string ConfigName => ItemChainConfigVariant.GetConfigNameForPlayer("default_level_reward_config");

    /// <summary>
    /// True if the config has the rewards that players need to continue: the chest of the first level, and later the items from the
    /// discovery boxes.
    /// </summary>
    protected override bool IsComplete =>
        LevelData.LevelItems is [{ LevelUpReward: not null }, ..] && DiscoveryBoxConfig.DiscoveryRewardList.Count > 0;

    public bool UseLevelRewardJsonDirectly;
    public XPVisibilityConfig XPShowConfig = new();
    public DiscoveryBoxesConfig DiscoveryBoxConfig = new();
    public LevelData LevelData = new();

    /// <summary>The places where XP is shown.</summary>
    public class XPVisibilityConfig
    {
        public bool ShowLevelProgressBar;
        public bool ShowMetaTaskPopup;
        public bool ShowBoardTask;
    }

    /// <summary>The discovery boxes, each of which contains a new spawner.</summary>
    public class DiscoveryBoxesConfig
    {
        private const int LastLevelBeforeCameraBox = 9;

        public int StartLevel;

        [RequiredContent("players never unlock new items")]
        public List<DiscoveryBoxConfig> DiscoveryRewardList = [];

        /// <summary>
        /// The discovery boxes that this player can get. Players who had already passed the level of the camera box when discovery boxes
        /// were introduced don't get that box.
        /// </summary>
        [JsonIgnore]
        public List<DiscoveryBoxConfig> AvailableBoxConfigs
        {
            get
            {
                var hadPassedCameraLevel = ItemChainConfigVariant.PlayerLevelAtItemChainRelease > LastLevelBeforeCameraBox;
                if (!hadPassedCameraLevel)
                    return DiscoveryRewardList;
                var cameraReward = DiscoveryRewardList.Find(reward => reward.ItemSetID == ItemSetIDs.CameraDiscoveryBox);
                return DiscoveryRewardList.FindAll(reward => reward != cameraReward);
            }
        }

        /// <summary>A discovery box and the player level at which the player gets it.</summary>
        public class DiscoveryBoxConfig
        {
            public int RewardLevel;

            [RequiredContent("the box contains nothing new")]
            public int ItemSetID;
            public int ItemLevel;
        }
    }
}
