namespace RibbonRoom;

public class SingleTextConfig
{
    public string Value = "";
}

/// <summary>The labels of content packs that testers can download to check that downloads work.</summary>
public class TestContentConfig
{
    [JsonProperty("AddressableLabelList")]
    [ContentReference(ContentReferenceKind.Pack)]
    public List<string> ContentLabels = [];
}

/// <summary>The downloaded content that can be deleted from the device.</summary>
public class DeletableContentConfig
{
    public bool Enabled;
    public List<string> InactiveLabels = [];
    public bool RemoveOldChars;
}

/// <summary>The highest player level at which collected items are reported.</summary>
public class ItemCollectReportsConfig
{
    public bool Disable;
    public int Level;
}

public class CheckInCalendarSwitchConfig
{
    public bool Disabled;
}
