namespace RibbonRoom;

/// <summary>A feature that is one text.</summary>
public class StringValue
{
    public string Value = "";
}

/// <summary>The content labels of the test download.</summary>
public class TestContentConfig
{
    [JsonProperty("AddressableLabelList")]
    [ContentReference(ContentReferenceKind.Pack)]
    public List<string> ContentLabels = [];
}

/// <summary>Downloaded content that may be cleared from the device.</summary>
public class InactiveContentConfig
{
    public bool Enabled;
    public List<string> InactiveLabels = [];
    public bool RemoveOldChars;
}

/// <summary>Up to which player level collected items are reported.</summary>
public class CollectAnalyticEventConfigModel
{
    public bool Disable;
    public int Level;
}

/// <summary>The switch of the daily check-in calendar.</summary>
public class CalendarConfig
{
    public bool Disabled;
}

/// <summary>When the item album opens and whether discoveries pay a gem.</summary>
public class ItemCollectionConfig
{
    public bool GemActive;
    public bool LockedActive;
    public int UnlockedLevel;
}

/// <summary>How long the starter pack is on sale and how often it is shown.</summary>
public class StarterPackConfigModel
{
    [RequiredContent("it is never for sale")]
    public int StarterPackDurationSecond = 172800;
    public int GuaranteedTriggerOffsetSecond = 7200;
    public List<int> StarterPackIntervalListSecond = [3600];
}
