namespace RibbonRoom;

// Plays the music of the current screen, and jingles (short tunes) that are heard on top of it.
public sealed partial class SoundController
{
    private const float JingleFadeSeconds = 0.3f;

    private Tween? _jingleFade;

    public MusicPlayer MusicPlayer { get; private set; } = null!;

    /// <summary>The last jingle that was started, or null if it was stopped.</summary>
    public SoundClipConfig? CurrentJingle { get; private set; }

    public void StopJingle()
    {
        if (CurrentJingle == null)
            return;
        _jingleFade = Audio.JingleChannel.Fade(0, JingleFadeSeconds);
        CurrentJingle = null;
    }

    public void SetMusicMuted(bool isMuted)
    {
        MusicPlayer.IsMuted = isMuted;
        PlayMusic(Sounds.Meta);
    }

    public void PlayMusic(Sounds sound, SoundClipConfig? music = null)
    {
        if (_settingsEntity is not { } settings)
            return;
        var isMuted = sound switch
        {
            Sounds.LevelEndLoop => settings.IsSoundMuted,
            Sounds.PrizeScreen => settings.IsMusicMuted || settings.IsSoundMuted,
            _ => settings.IsMusicMuted,
        };
        if (isMuted)
            return;
        switch (sound)
        {
            case Sounds.Gameplay:
                MusicPlayer.RequestedMusic = music ?? MusicPlayer.RequestedMusic;
                break;
            case Sounds.Meta:
                // If no specific music is given, plays the music of the screen that is visible now.
                MusicPlayer.RequestedMusic = music ?? GetMusicOfCurrentScreen();
                break;
            case Sounds.LevelEndLoop or Sounds.PrizeScreen or Sounds.RevealLikes:
                PlayJingle(SoundConfig.FindSoundOrMusic(sound));
                break;
        }
    }

    private SoundClipConfig? GetMusicOfCurrentScreen()
    {
        if (!CurrentGame.IsBoardShown)
            return SoundConfig.FindSoundOrMusic(Sounds.Meta);
        return CurrentGame.ShownBoard?.Session.EventMusic ?? SoundConfig.FindSoundOrMusic(Sounds.Gameplay);
    }

    private void PlayJingle(SoundClipConfig? jingle)
    {
        if (jingle == null)
            return;
        _jingleFade?.Kill();
        CurrentJingle = jingle;
        if (_clipCache.FindOrLoadClip(jingle.Clip) is not { } clip)
            return;
        Audio.JingleChannel.Volume = jingle.Volume;
        Audio.JingleChannel.Play(clip);
    }
}
