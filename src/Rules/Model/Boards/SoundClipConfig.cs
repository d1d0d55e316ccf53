namespace RibbonRoom;

/// <summary>
/// A sound or a piece of music, with its volume. Music of an event is identified by its path, such as "events/10100/tune".
/// </summary>
public sealed class SoundClipConfig
{
    [ContentReference(ContentReferenceKind.Sound)]
    public string Clip = "";
    public float Volume = 1;
}
