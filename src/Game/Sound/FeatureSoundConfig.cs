namespace RibbonRoom;

/// <summary>A sound that a feature adds to the common sounds. It starts after a delay of <see cref="Delay"/> seconds.</summary>
public sealed class FeatureSoundConfig
{
    public SoundController.Sounds SoundType;
    public SoundClipConfig? SoundClip;
    public float Delay;
}
