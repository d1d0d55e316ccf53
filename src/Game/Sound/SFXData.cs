namespace RibbonRoom;

/// <summary>A clip, by name, and how loud it plays. The tune of an event is named by its place, "events/10100/tune".</summary>
public sealed class SFXItem
{
    [ContentReference(ContentReferenceKind.Sound)]
    public string Clip = "";
    public float Volume = 1;
}

/// <summary>A sound that a feature brings along with its own content.</summary>
public sealed class SFXData
{
    public SoundController.Sounds SoundType;
    public SFXItem? SFXItem;
    public float Delay;
}
