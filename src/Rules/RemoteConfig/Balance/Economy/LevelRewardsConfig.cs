namespace RibbonRoom;

/// <summary>The table of player levels with their rewards, and the levels at which the player gets a discovery box.</summary>
public class LevelRewardsConfig : RemoteConfig<LevelRewardsConfig>
{
    protected override string ConfigName => ItemChainConfigSelector.GetConfigNameForPlayer("default_level_reward_config");

    /// <summary>True if the config has the rewards that players need to continue.</summary>
    protected override bool HasAllRequiredValues =>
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
        private const int LastPlayerLevelBeforeCameraBox = 9;

        public int StartLevel;

        [RequiredContent("players never unlock new items")]
        public List<DiscoveryBoxConfig> DiscoveryRewardList = [];

        /// <summary>
        /// The discovery boxes that this player can get. Players who had passed the level of the camera box before its introduction don't
        /// get it.
        /// </summary>
        [JsonIgnore]
        public List<DiscoveryBoxConfig> BoxConfigsAvailableToPlayer
        {
            get
            {
                var hadPassedCameraLevel = ItemChainConfigSelector.PlayerLevelWhenItemChainsWereIntroduced > LastPlayerLevelBeforeCameraBox;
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
