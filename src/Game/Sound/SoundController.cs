namespace RibbonRoom;

/// <summary>Plays all sounds and the music. Other classes usually call this class through <see cref="SoundEffects"/>.</summary>
public sealed partial class SoundController : GameComponent
{
    private const float MinSecondsBetweenRepeats = 0.1f;

    private readonly Dictionary<string, double> _startTimesByClip = [];
    private readonly TaskReadySound _taskReadySound = new();
    private LoadedAudioClips _clipCache = null!;
    private SettingsEntity? _settingsEntity;
    private bool _isClickSoundPending;
    private long _lastClickFrame = -1;

    /// <summary>Raised when a sound effect starts, even if there is no audio device.</summary>
    public event Action<SoundClipConfig>? SoundPlayed;

    public SoundConfig SoundConfig { get; private set; } = null!;
    public List<FeatureSoundConfig> FeatureSounds { get; } = [];

    /// <summary>Called by features after the game has started.</summary>
    public void AddFeatureSounds(IEnumerable<FeatureSoundConfig>? sounds) =>
        FeatureSounds.AddRange((sounds ?? []).ExceptBy(FeatureSounds.Select(known => known.SoundType), added => added.SoundType));

    public void PlayTaskReadySound() => _taskReadySound.Play();

    protected override void OnCreate()
    {
        base.OnCreate();
        var library = SoundDefinitions.Load();
        SoundConfig = new SoundConfig(library);
        _clipCache = new LoadedAudioClips(library);
        MusicPlayer = new MusicPlayer(_clipCache);
        if (Audio.HasDevice)
            BackgroundJobs.Run(_clipCache.LoadSoundEffects).FireAndForget();
        Button.AnyButtonClicked += QueueClickSound;
        PagedScroller.PageTurnedByPlayer += PlayPageTurnSound;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Button.AnyButtonClicked -= QueueClickSound;
        PagedScroller.PageTurnedByPlayer -= PlayPageTurnSound;
    }

    protected override void LateUpdate()
    {
        if (_isClickSoundPending)
            PlaySound(Sounds.ButtonPress);
        MusicPlayer.UpdateMusic(Time.RealDeltaSeconds);
    }

    // Plays the click sound at the end of the frame, but only if the button's action hasn't played another sound.
    private void QueueClickSound(Button button) => _isClickSoundPending |= !button.Silent;

    private void PlayPageTurnSound() => PlaySound(Sounds.MetaSlide);

    private void CancelQueuedClickSound() => _isClickSoundPending = false;

    public void PlaySound(Sounds sound, int mergeLevel = 0)
    {
        CancelQueuedClickSound();
        if (_settingsEntity == null || _settingsEntity.IsSoundMuted)
            return;
        if (sound == Sounds.ButtonPress)
        {
            // Plays the click sound only once per frame, because several handlers may request it for the same tap.
            bool wasPlayedInThisFrame = _lastClickFrame == Time.FrameNumber;
            if (wasPlayedInThisFrame)
                return;
            _lastClickFrame = Time.FrameNumber;
        }

        var commonSound = SoundConfig.FindSoundEffect(sound, mergeLevel);
        if (commonSound != null)
        {
            PlayClip(commonSound);
            return;
        }
        var featureSound = FeatureSounds.Find(data => data.SoundType == sound);
        if (featureSound is { SoundClip: { } item })
            DelayedFunctionRunner.RunFunctionWithDelay(featureSound.Delay, () => PlayClip(item));
    }

    // Plays a clip unless the same clip has just started, because equal clips at the same time would be too loud.
    private void PlayClip(SoundClipConfig clipConfig)
    {
        if (_startTimesByClip.TryGetValue(clipConfig.Clip, out var started) && Time.GameSeconds < started + MinSecondsBetweenRepeats)
            return;
        _startTimesByClip[clipConfig.Clip] = Time.GameSeconds;
        SoundPlayed?.Invoke(clipConfig);
        if (_clipCache.FindOrLoadClip(clipConfig.Clip) is { } clip)
            Audio.Play(clip, clipConfig.Volume);
    }
}
