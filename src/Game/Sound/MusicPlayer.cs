namespace RibbonRoom;

/// <summary>
/// Plays the requested music. The previous piece is paused, and continues from the same position when it is requested again. Otherwise
/// players who often switch between home screen and board would always hear its beginning.
/// </summary>
public sealed class MusicPlayer(LoadedAudioClips clipCache)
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
        var requestedClip = IsMuted || RequestedMusic == null ? null : clipCache.FindOrLoadClip(RequestedMusic.Clip);
        var isAlreadyPlaying = first.Clip == requestedClip || second.Clip == requestedClip;
        if (requestedClip != null && !isAlreadyPlaying)
        {
            var quieterChannel = first.Clip == null || first.Volume < second.Volume ? first : second;
            quieterChannel.Volume = 0;
            quieterChannel.Play(requestedClip);
        }
        FadeInOrOut(first);
        FadeInOrOut(second);

        void FadeInOrOut(SoundChannel channel)
        {
            var isRequested = requestedClip != null && channel.Clip == requestedClip;
            if (isRequested)
            {
                channel.IsPaused = false;
                channel.Volume = Math.Min(RequestedMusic!.Volume, channel.Volume + elapsedSeconds / FadeInSeconds);
            }
            else
            {
                var isFadedOut = channel.Volume == 0;
                channel.IsPaused = isFadedOut;
                if (!isFadedOut)
                    channel.Volume = Math.Max(0, channel.Volume - elapsedSeconds / FadeOutSeconds);
            }
        }
    }
}
