/*
 * Checks which clips a started headless game plays when its code asks for sounds, jingles or
 * music. A test makes requests through SoundEffects or the controller, lets game time pass with
 * RunFor, and then reads the names of the played clips, which also empties that list. The two mute
 * settings are changed directly in the player's save. Time matters throughout, because a clip that
 * was played a moment ago is skipped.
 */
using static RibbonRoom.SoundController;

namespace Tests.SoundTests;

public sealed class SoundControllerTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so settings and feature sounds
    /// changed by one test do not reach the next through this game.
    /// </summary>
    private readonly HeadlessGame _game = new HeadlessGame().Start();

    private SettingsEntity SavedSettings => _game.GameRoot.PlayerSave.Settings;
    private SoundController Controller => _game.GameRoot.SoundController;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void AClipIsSkippedIfItHasJustBeenPlayed()
    {
        // The second press comes 0.05 seconds after the first and is dropped. The third comes 0.15
        // seconds after the press that was heard, and plays.
        const float TooShortPause = 0.05f,
            LongEnoughPause = 0.1f;
        SoundEffects.PlaySoundOfButtonPress();
        _game.RunFor(TooShortPause);
        SoundEffects.PlaySoundOfButtonPress();
        Assert.Equal(["ButtonPress"], _game.GetSoundsSinceLastCall());
        _game.RunFor(LongEnoughPause);
        SoundEffects.PlaySoundOfButtonPress();
        Assert.Equal(["ButtonPress"], _game.GetSoundsSinceLastCall());
    }

    [Fact]
    public void DifferentClipsCanPlayAtTheSameTime()
    {
        // The second coin is dropped although another clip came in between, so a repeat is judged
        // by its own clip and not by the last one played. ItemMovedToBoard plays the clip named
        // ChestPositioned.
        foreach (var sound in new[] { Sounds.CollectCoin, Sounds.ItemMovedToBoard, Sounds.CollectCoin })
            SoundEffects.Play(sound);
        Assert.Equal(["CollectCoin", "ChestPositioned"], _game.GetSoundsSinceLastCall());
    }

    /// <summary>Several parts of the game may request the sound for the same tap.</summary>
    [Fact]
    public void TheButtonSoundIsPlayedOnlyOnceInAFrame()
    {
        SoundEffects.PlaySoundOfButtonPress();
        SoundEffects.Play(Sounds.LoadingScreen);
        SoundEffects.PlaySoundOfButtonPress();
        Assert.Equal(["ButtonPress", "LoadingScreen"], _game.GetSoundsSinceLastCall());
    }

    /// <summary>Levels below one and above ten use the nearest sound.</summary>
    [Theory]
    [InlineData(0, "BoardItemMerge_1")]
    [InlineData(1, "BoardItemMerge_1")]
    [InlineData(2, "BoardItemMerge_2")]
    [InlineData(99, "BoardItemMerge_10")]
    public void MergesOfItemsUpToLevelTenHaveTheirOwnSounds(int itemLevel, string expectedSound)
    {
        SoundEffects.Play(Sounds.BoardItemMerge, itemLevel);
        Assert.Equal([expectedSound], _game.GetSoundsSinceLastCall());
    }

    [Fact]
    public void AFeatureSoundPlaysAfterItsDelay()
    {
        const float DelaySeconds = 0.5f;
        const Sounds PageTurn = Sounds.CardCollectionPageTurn;
        Controller.AddFeatureSounds([
            new()
            {
                SoundType = PageTurn,
                SoundClip = new() { Clip = "delayed" },
                Delay = DelaySeconds,
            },
        ]);

        SoundEffects.Play(PageTurn);
        // The checks lie on both sides of the delay: nothing after 0.4 seconds, the clip after
        // 0.6.
        _game.RunFor(DelaySeconds - 0.1f);
        Assert.Empty(_game.GetSoundsSinceLastCall());
        _game.RunFor(0.2f);
        Assert.Equal(["delayed"], _game.GetSoundsSinceLastCall());
    }

    [Fact]
    public void IfAFeatureHasTwoSoundsOfOneTypeTheFirstIsPlayed()
    {
        const Sounds PageTurn = Sounds.CardCollectionPageTurn;
        Controller.AddFeatureSounds([
            new()
            {
                SoundType = PageTurn,
                SoundClip = new() { Clip = "first" },
            },
            new()
            {
                SoundType = PageTurn,
                SoundClip = new() { Clip = "second" },
            },
        ]);

        SoundEffects.Play(PageTurn);
        _game.RunFor(0.1f);
        Assert.Equal(["first"], _game.GetSoundsSinceLastCall());
    }

    [Fact]
    public void ASoundThatNoFeatureHasAddedIsSilent()
    {
        // Null must be accepted like a feature without sounds. The full second that follows would
        // also reveal a sound that comes late.
        Controller.AddFeatureSounds(sounds: null);
        SoundEffects.Play(Sounds.CardCollectionPageTurn);
        _game.RunFor(1);
        Assert.Empty(_game.GetSoundsSinceLastCall());
    }

    [Fact]
    public void EachJingleFollowsTheSoundSettingTheMusicSettingOrBoth()
    {
        const Sounds MutedWithSound = Sounds.LevelEndLoop,
            MutedWithMusic = Sounds.RevealLikes,
            MutedWithBoth = Sounds.PrizeScreen;
        Assert.Equal([MutedWithSound, MutedWithBoth, MutedWithMusic], FindAudibleJingles(isSoundMuted: false, isMusicMuted: false));
        Assert.Equal([MutedWithMusic], FindAudibleJingles(isSoundMuted: true, isMusicMuted: false));
        Assert.Equal([MutedWithSound], FindAudibleJingles(isSoundMuted: false, isMusicMuted: true));
        Assert.Empty(FindAudibleJingles(isSoundMuted: true, isMusicMuted: true));

        List<Sounds> FindAudibleJingles(bool isSoundMuted, bool isMusicMuted)
        {
            (SavedSettings.IsSoundMuted, SavedSettings.IsMusicMuted) = (isSoundMuted, isMusicMuted);
            // The list is filled at once, while the settings written above are in force. It is
            // sorted by enum value, which puts the sound that obeys both settings in the middle.
            // Another sound that starts a jingle would have to join the expected lists.
            return [.. Enum.GetValues<Sounds>().Order().Where(CanStartJingle)];
        }
    }

    /// <summary>
    /// This clip is already requested once the game has started, so it is what remains when a later
    /// request is ignored.
    /// </summary>
    private const string MusicRequestedAtGameStart = "Gameplay",
        EventMusic = "event";

    [Theory]
    [InlineData(false, false, EventMusic)]
    [InlineData(true, false, EventMusic)]
    [InlineData(false, true, MusicRequestedAtGameStart)]
    [InlineData(true, true, MusicRequestedAtGameStart)]
    public void MusicOfAnEventIsRequestedOnlyIfMusicIsNotMuted(bool isSoundMuted, bool isMusicMuted, string requestedMusic)
    {
        (SavedSettings.IsSoundMuted, SavedSettings.IsMusicMuted) = (isSoundMuted, isMusicMuted);
        Controller.PlayMusic(Sounds.Gameplay, new() { Clip = EventMusic });
        // A call that names no clip keeps the requested music.
        Controller.PlayMusic(Sounds.Gameplay);
        Assert.Equal(requestedMusic, Controller.MusicPlayer.RequestedMusic?.Clip);
    }

    [Fact]
    public void ASoundEffectIsPlayedOnlyIfSoundIsNotMuted()
    {
        SavedSettings.IsSoundMuted = true;
        Assert.Empty(PlayEffect());
        SavedSettings.IsMusicMuted = true;
        Assert.Empty(PlayEffect());
        SavedSettings.IsSoundMuted = false;
        Assert.Single(PlayEffect());
        SavedSettings.IsMusicMuted = false;
        Assert.Single(PlayEffect());

        IEnumerable<string> PlayEffect()
        {
            // ItemSell is played four times in this test, and the pause keeps it from being
            // skipped as a repeat. The discarded result empties the list, so the caller sees the
            // new effect alone.
            _game.RunFor(0.1f);
            _game.GetSoundsSinceLastCall();
            SoundEffects.Play(Sounds.ItemSell);
            return _game.GetSoundsSinceLastCall();
        }
    }

    /// <summary>
    /// Finds out whether a sound starts a jingle by trying it. The stop must come first, or a
    /// jingle left over from the previous sound would make this one look audible.
    /// </summary>
    private bool CanStartJingle(Sounds sound)
    {
        Controller.StopJingle();
        Controller.PlayMusic(sound);
        return Controller.CurrentJingle != null;
    }
}
