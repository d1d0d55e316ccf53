namespace VevazAzovaz.Sound;

/// <summary>A clip, by name, and how loud it plays.</summary>
public sealed class SFXItem
{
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
