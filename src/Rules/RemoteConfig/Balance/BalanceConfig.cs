namespace RibbonRoom;

/// <summary>The config that assigns the player to a group of players with the same balance values.</summary>
public class BalanceConfig
{
    private const int UnknownBalanceTestGroupNumber = 26;

    public bool IsDefault;
    public string? Group;

    /// <summary>
    /// The balance values that apply to the player. <see cref="BalanceLoader"/> reads them from the individual balance configs.
    /// </summary>
    [JsonIgnore]
    public BalanceValues BalanceValues = null!;

    /// <summary>Returns the active balance values. Before the remote features are activated, these are the built-in values.</summary>
    public static BalanceValues GetActiveBalanceValues() => GetActiveBalanceConfig().BalanceValues;

    public static BalanceConfig GetActiveBalanceConfig() => BalanceLoader.ActiveBalanceConfig ?? BalanceLoader.BuiltInBalanceConfig;

    public static int GetBalanceTestGroupNumber() => GetBalanceTestGroupNumber(GetActiveBalanceConfig().Group);

    /// <summary>Returns the number of a group: 0 for "A" to 25 for "Z".</summary>
    public static int GetBalanceTestGroupNumber(string? group) =>
        group is [>= 'A' and <= 'Z'] ? group[0] - 'A' : UnknownBalanceTestGroupNumber;

    /// <summary>A table that the config service delivers in compressed form, because it is very large.</summary>
    public class CompressedConfig
    {
        public bool ApplyRollout;

        /// <summary>The deflated JSON in Base64. Empty to use the built-in table.</summary>
        public string CompressedString = "";
    }
}
