namespace RibbonRoom;

/// <summary>Plays every sound of the game. Most are asked for through <see cref="SoundRaiser"/>.</summary>
public sealed partial class SoundController : BaseSubscriber
{
    private const float TriggerSoundBuffer = 0.1f;

    private readonly Dictionary<string, double> _startedAt = [];
    private readonly TaskGoSoundController _taskGoSoundController = new();
    private SoundBank _bank = null!;
    private SettingsEntity? _settingsEntity;
    private bool _isClickOwed;
    private long _lastClickFrame = -1;

    /// <summary>Tells of every sound effect that starts, whether or not there is a device to hear it on.</summary>
    public event Action<SFXItem>? Played;

    public SFXConfig SfxConfig { get; private set; } = null!;
    public List<SFXData> SFXDataList { get; } = [];

    /// <summary>Features bring theirs once the game has started.</summary>
    public void AddSounds(IEnumerable<SFXData>? sounds) =>
        SFXDataList.AddRange((sounds ?? []).ExceptBy(SFXDataList.Select(known => known.SoundType), brought => brought.SoundType));

    public void PlayTaskGoSound() => _taskGoSoundController.PlayTaskGoSound();

    protected override void OnCreate()
    {
        base.OnCreate();
        var book = SoundBook.Load();
        SfxConfig = new SFXConfig(book);
        _bank = new SoundBank(book);
        GameMusic = new MusicPlayer(_bank);
        if (Audio.HasDevice)
            BackgroundJobs.Run(_bank.BringEffects).Forget();
        Button.AnyClicked += OweClick;
        ScrollSnapBehaviour.AnyTurned += PlayTurn;
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        Button.AnyClicked -= OweClick;
        ScrollSnapBehaviour.AnyTurned -= PlayTurn;
    }

    protected override void LateUpdate()
    {
        if (_isClickOwed)
            PlayOneShot(Sounds.ButtonPress);
        GameMusic.Update(Time.RealDelta);
    }

    // The click waits for the end of the frame: a button whose action makes a sound has been heard already.
    private void OweClick(Button button) => _isClickOwed |= !button.Silent;

    private void PlayTurn() => PlayOneShot(Sounds.MetaSlide);

    public void PlayOneShot(Sounds sound, int mergeLevel = 0)
    {
        _isClickOwed = false;
        if (_settingsEntity is not { IsSoundMuted: false })
            return;
        if (sound == Sounds.ButtonPress)
        {
            // One tap may pass through several handlers that each ask for the click.
            if (_lastClickFrame == Time.Frame)
                return;
            _lastClickFrame = Time.Frame;
        }

        if (SfxConfig.OneShot(sound, mergeLevel) is not { } item)
        {
            if (SFXDataList.Find(data => data.SoundType == sound) is { SFXItem: { } brought } entry)
                DelayedFunctionRunner.RunFunctionWithDelay(entry.Delay, () => PlayClip(brought));
            return;
        }

        PlayClip(item);
    }

    // Equal clips that start together add up to one that is far too loud.
    private void PlayClip(SFXItem item)
    {
        if (_startedAt.TryGetValue(item.Clip, out var started) && Time.Now < started + TriggerSoundBuffer)
            return;
        _startedAt[item.Clip] = Time.Now;
        Played?.Invoke(item);
        if (_bank.Find(item.Clip) is { } clip)
            Audio.Play(clip, item.Volume);
    }
}
