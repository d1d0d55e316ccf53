namespace RibbonRoom;

/// <summary>
/// Fades from one piece of music to the next. The previous piece is paused, and continues from the same position when it is requested
/// again. Otherwise players who often switch between home screen and board would always hear its beginning.
/// </summary>
public sealed class MusicPlayer(SoundBank bank)
{
    private const float FadeInSeconds = 1.2f;
    private const float FadeOutSeconds = 0.4f;

    /// <summary>The music that should play. It starts as soon as its clip is loaded.</summary>
    public SoundClipConfig? RequestedMusic { get; set; }

    public bool IsMuted { get; set; }

    public void UpdateMusic(float elapsedSeconds)
    {
        var first = Audio.MusicChannels[0];
        var second = Audio.MusicChannels[1];
        var clip = IsMuted || RequestedMusic == null ? null : bank.FindOrLoadClip(RequestedMusic.Clip);
        var mustStart = clip != null && first.Clip != clip && second.Clip != clip;
        if (mustStart)
        {
            var quieterChannel = first.Clip == null || first.Volume < second.Volume ? first : second;
            quieterChannel.Volume = 0;
            quieterChannel.Play(clip!);
        }
        Fade(first);
        Fade(second);

        void Fade(SoundChannel channel)
        {
            var isRequested = clip != null && channel.Clip == clip;
            if (isRequested)
            {
                channel.IsPaused = false;
                channel.Volume = Math.Min(RequestedMusic!.Volume, channel.Volume + elapsedSeconds / FadeInSeconds);
            }
            else
            {
                channel.IsPaused = channel.Volume == 0;
                channel.Volume = Math.Max(0, channel.Volume - elapsedSeconds / FadeOutSeconds);
            }
        }
    }
}
