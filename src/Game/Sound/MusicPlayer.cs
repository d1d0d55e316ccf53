namespace RibbonRoom;

/// <summary>
/// Fades from one tune to the next. A tune that was left waits where it was,
/// so a player who goes to and fro between home and board does not hear the same first bars for ever.
/// </summary>
public sealed class MusicPlayer(SoundBank bank)
{
    private const float FadeInSeconds = 1.2f;
    private const float FadeOutSeconds = 0.4f;

    /// <summary>What should be heard. It begins as soon as its clip is at hand.</summary>
    public SFXItem? RequestedMusic { get; set; }

    public bool IsMuted { get; set; }

    public void Update(float seconds)
    {
        var (first, second) = (Audio.MusicChannels[0], Audio.MusicChannels[1]);
        var clip = IsMuted || RequestedMusic == null ? null : bank.FindClip(RequestedMusic.Clip);
        if (clip != null && first.Clip != clip && second.Clip != clip)
        {
            var free = first.Clip == null || first.Volume < second.Volume ? first : second;
            free.Volume = 0;
            free.Play(clip);
        }
        Fade(first);
        Fade(second);

        void Fade(PlayingSound voice)
        {
            var isWanted = clip != null && voice.Clip == clip;
            voice.IsPaused = !isWanted && voice.Volume == 0;
            voice.Volume = isWanted
                ? Math.Min(RequestedMusic!.Volume, voice.Volume + seconds / FadeInSeconds)
                : Math.Max(0, voice.Volume - seconds / FadeOutSeconds);
        }
    }
}
