namespace RibbonRoom;

public enum SeasonPassType
{
    None,

    /// <summary>Unlocks the paid rewards and the bonus bank, which gives gems after the last phase.</summary>
    GoldPass,

    /// <summary>Contains the gold pass, and increases the season points of every task.</summary>
    SuperPass,

    /// <summary>Unlocks the paid rewards of a season that has ended.</summary>
    LastChance,

    /// <summary>Upgrades the gold pass to the super pass.</summary>
    Upgrade,
}
