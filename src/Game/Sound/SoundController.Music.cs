namespace RibbonRoom;

// The tune of the screen, and the jingles that play on top of it.
public sealed partial class SoundController
{
    private const float JingleFadeSeconds = 0.3f;

    private Tween? _jingleFade;

    public MusicPlayer GameMusic { get; private set; } = null!;

    /// <summary>The jingle that was started last and has not been stopped.</summary>
    public SFXItem? SecondaryMusic { get; private set; }

    public void StopJingle()
    {
        if (SecondaryMusic != null)
            (SecondaryMusic, _jingleFade) = (null, Audio.Jingle.Fade(0, JingleFadeSeconds));
    }

    public void SwitchMusic(bool isMuted)
    {
        GameMusic.IsMuted = isMuted;
        PlayMusic(Sounds.Meta);
    }

    public void PlayMusic(Sounds sound, SFXItem? file = null)
    {
        if (_settingsEntity is not { } settings || (settings.IsMusicMuted && sound != Sounds.LevelEndLoop))
            return;
        switch (sound)
        {
            case Sounds.Gameplay when file != null:
            case Sounds.Meta:
                // Whoever asks for the usual music gets that of the screen in view.
                GameMusic.Tune = file ?? TuneOfTheScreen();
                break;
            case Sounds.LevelEndLoop or Sounds.PrizeScreen when !settings.IsSoundMuted:
            case Sounds.RevealLikes:
                PlayJingle(SfxConfig.Slot(sound));
                break;
        }
    }

    private SFXItem? TuneOfTheScreen() =>
        !CurrentGame.IsBoardShown ? SfxConfig.Slot(Sounds.Meta) : CurrentGame.ShownBoard?.CustomEventGameplaySound ?? SfxConfig.Slot(Sounds.Gameplay);

    private void PlayJingle(SFXItem? item)
    {
        if (item == null)
            return;
        _jingleFade?.Kill();
        SecondaryMusic = item;
        if (_bank.Find(item.Clip) is not { } clip)
            return;
        Audio.Jingle.Volume = item.Volume;
        Audio.Jingle.Play(clip);
    }
}
