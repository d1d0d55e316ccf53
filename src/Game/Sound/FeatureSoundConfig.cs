namespace RibbonRoom;

/// <summary>Music of an event is identified by its path, such as "events/10100/tune".</summary>
public sealed class SoundClipConfig
{
    [ContentReference(ContentReferenceKind.Sound)]
    public string Clip = "";
    public float Volume = 1;
}

/// <summary>A sound that is part of a feature's content.</summary>
public sealed class FeatureSoundConfig
{
    public SoundController.Sounds SoundType;
    public SoundClipConfig? SFXItem;
    public float Delay;
}
