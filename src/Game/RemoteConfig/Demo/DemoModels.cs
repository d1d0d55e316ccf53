/*
 * Holds plain data shapes without logic of their own: four larger configs made of texts, numbers,
 * lists and dictionaries, and the small records nested in them. The larger ones use public fields
 * that can be set after construction, the small ones positional parameters fixed when they are
 * made.
 */
namespace RibbonRoom;

// Configs with members of many types, for measuring how long parsing and caching take.

public sealed record DemoBalanceConfig(string Group);

public sealed record DemoVariantConfig(string ID, int Variant);

public sealed record DemoNumberConfig(string ID, int Value);

/// <summary>
/// Left unsealed because DemoProfileConfig derives from it. Record equality compares the lists and
/// dictionary by reference, so two copies parsed from the same text are not equal.
/// </summary>
public record DemoCharacterConfig
{
    public string? ID,
        Name;
    public int Level;
    /// <summary>
    /// The collections and nested records here start as null, not empty, so a reader has to check
    /// them before use.
    /// </summary>
    public List<string>? Tags;
    public Dictionary<string, int>? Stats;
    public DemoPlayerSettings? Config;
    public List<DemoInventoryItem>? Inventory;
}

/// <summary>
/// Adds no fields, yet is a type of its own: it never equals a DemoCharacterConfig with the same
/// contents.
/// </summary>
public sealed record DemoProfileConfig : DemoCharacterConfig;

public sealed record DemoCampaignConfig
{
    public string? CampaignID,
        Region;
    public List<string>? TargetGroups;
    public Dictionary<string, double>? Multipliers;
    public DemoCampaignSchedule? Schedule;
    public List<DemoCampaignReward>? Rewards;
}

public sealed record DemoBuildConfig
{
    public string? BuildVersion;
    public int PlatformID;
    public List<string>? EnabledFlags;
    public Dictionary<string, bool>? FeatureToggles;
    public DemoSystemInfo? SystemInfo;
    public List<DemoErrorReport>? ErrorHistory;
}

public sealed record DemoPaymentConfig
{
    public string? TransactionID,
        Currency;
    public double Amount;
    public List<string>? ItemsPurchased;
    public Dictionary<string, double>? TaxDetails;
    public DemoBillingAddress? BillingAddress;
    public List<DemoDiscount>? AppliedDiscounts;
}

public sealed record DemoPlayerSettings(bool EnableAudio, int QualityLevel, string Language);

public sealed record DemoInventoryItem(string ItemID, int Quantity, double Durability);

public sealed record DemoPlayerProfile(string Username, int AvatarID, string Bio);

public sealed record DemoLogEntry(string Event, string Details, long Time);

/// <summary>
/// Both dates are plain text, so nothing here checks their format or order.
/// </summary>
public sealed record DemoCampaignSchedule(string StartDate, string EndDate, bool Recurring);

public sealed record DemoCampaignReward(string RewardType, int Amount, string IconURL);

public sealed record DemoSystemInfo(string OS, string DeviceModel, int Memory);

public sealed record DemoErrorReport(int ErrorCode, string Message, string StackTrace);

public sealed record DemoBillingAddress(string Street, string City, string Country, string ZipCode);

public sealed record DemoDiscount(string Code, double Percentage, string Expiry);
