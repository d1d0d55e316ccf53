namespace RibbonRoom;

// Configs with members of many types, for measuring how long parsing and caching take.

public sealed record BalanceFeature(string Group);

public sealed record TestFeature1(string ID, int Variant);

public sealed record TestFeature2(string ID, int Value);

public record ComplexFeature1
{
    public string? ID,
        Name;
    public int Level;
    public List<string>? Tags;
    public Dictionary<string, int>? Stats;
    public NestedConfig? Config;
    public List<NestedItem>? Inventory;
}

public sealed record ComplexFeature2 : ComplexFeature1;

public sealed record ComplexFeature3
{
    public string? CampaignID,
        Region;
    public List<string>? TargetGroups;
    public Dictionary<string, double>? Multipliers;
    public NestedSchedule? Schedule;
    public List<NestedReward>? Rewards;
}

public sealed record ComplexFeature4
{
    public string? BuildVersion;
    public int PlatformID;
    public List<string>? EnabledFlags;
    public Dictionary<string, bool>? FeatureToggles;
    public NestedSystem? SystemInfo;
    public List<NestedError>? ErrorHistory;
}

public sealed record ComplexFeature5
{
    public string? TransactionID,
        Currency;
    public double Amount;
    public List<string>? ItemsPurchased;
    public Dictionary<string, double>? TaxDetails;
    public NestedBilling? BillingAddress;
    public List<NestedDiscount>? AppliedDiscounts;
}

public sealed record NestedConfig(bool EnableAudio, int QualityLevel, string Language);

public sealed record NestedItem(string ItemID, int Quantity, double Durability);

public sealed record NestedProfile(string Username, int AvatarID, string Bio);

public sealed record NestedLog(string Event, string Details, long Time);

public sealed record NestedSchedule(string StartDate, string EndDate, bool Recurring);

public sealed record NestedReward(string RewardType, int Amount, string IconURL);

public sealed record NestedSystem(string OS, string DeviceModel, int Memory);

public sealed record NestedError(int ErrorCode, string Message, string StackTrace);

public sealed record NestedBilling(string Street, string City, string Country, string ZipCode);

public sealed record NestedDiscount(string Code, double Percentage, string Expiry);
