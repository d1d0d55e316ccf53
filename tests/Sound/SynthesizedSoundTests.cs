namespace Tests.SoundTests;

/// <summary>Sounds are written as recipes: notes for synthesized instruments.</summary>
public sealed class SynthesizedSoundTests : IDisposable
{
    private const int HertzOfA3 = 220,
        HertzOfA4 = 440,
        HertzOfA5 = 880,
        HertzOfA7 = 3520;

    /// <summary>The upper partial of the bright note is too high for the sample rate.</summary>
    private const string SineTrackWithNoteA4 = "sine 1: A4",
        BrightInstrumentTrackWithNoteA7 = "bright 0.01: A7";

    private readonly HeadlessGame _game = new();

    private readonly SoundDefinitions _soundDefinitions = new(
        new()
        {
            ["sine"] = new()
            {
                Partials =
                [
                    [1, 1, 100],
                ],
                Attack = 0.01f,
                Release = 0.05f,
                Cutoff = 20_000,
            },
            ["bright"] = new()
            {
                Partials =
                [
                    [1, 1, 100],
                    [12, 1, 100],
                ],
                Attack = 0.01f,
                Release = 0.05f,
                Cutoff = 20_000,
            },
            ["sudden"] = new()
            {
                Partials =
                [
                    [1, 1, 100],
                ],
                Attack = 0,
            },
            ["spike"] = new()
            {
                Partials =
                [
                    [1, 1, 0.001f],
                ],
                Attack = 0.001f,
            },
        },
        []
    );

    public void Dispose()
    {
        Audio.HasDevice = false;
        _game.Dispose();
    }

    [Fact]
    public void EffectsLoadAtTheStartAndMusicLoadsInTheBackgroundWhenRequested()
    {
        const string EventMusic = "events/10100/tune";
        var clips = new LoadedAudioClips(SoundDefinitions.Load());
        Audio.HasDevice = true;
        clips.LoadSoundEffects();
        Assert.NotNull(clips.FindOrLoadClip("ButtonPress"));
        foreach (var music in new[] { EventMusic, "Gameplay" })
        {
            // The first request only starts loading.
            Assert.Null(clips.FindOrLoadClip(music));
            Assert.True(SpinWait.SpinUntil(() => clips.FindOrLoadClip(music) != null, 30_000));
        }
    }

    [Fact]
    public void RequestingMusicThatDoesNotExistIsNoError()
    {
        const string UnknownMusic = "events/10100/nothing";
        var clips = new LoadedAudioClips(SoundDefinitions.Load());
        Audio.HasDevice = true;
        Assert.Null(clips.FindOrLoadClip(UnknownMusic));
        // The game requests its music again in every frame.
        Assert.Null(clips.FindOrLoadClip(UnknownMusic));
    }

    /// <summary>
    /// A bar has one chord, or several that are joined by commas. A digit is a tone of the chord, "+" adds a note, "-" holds the last
    /// notes, "." is a pause, "?" makes a note softer, and "$up*2" plays a phrase twice.
    /// </summary>
    [Fact]
    public void ChordsPhrasesHeldNotesAndSoftNotesAreRead()
    {
        var notes = new MusicNotationReader(
            new SynthesizedSoundRecipe
            {
                Bar = 2,
                Chords = new()
                {
                    ["C"] = "C3 E4",
                    ["F"] = "F3 A4",
                    ["G"] = "G3 B4",
                },
                Harmony = "C F,G",
                Phrases = new() { ["up"] = "2?" },
                // Bar 1 holds both tones of chord C. Bar 2 plays the soft second tones of the chords F and G. Bar 3 is silent.
                Tracks = ["sine 1: 1+2 - | $up*2 | . -"],
            }
        ).Notes;

        const int C3 = 48,
            E4 = 64,
            A4 = 69,
            B4 = 71;
        Assert.Equal(
            [
                (Pitch: C3, StartInTimeSteps: 0, LengthInTimeSteps: 2),
                (Pitch: E4, StartInTimeSteps: 0, LengthInTimeSteps: 2),
                (Pitch: A4, StartInTimeSteps: 2, LengthInTimeSteps: 1),
                (Pitch: B4, StartInTimeSteps: 3, LengthInTimeSteps: 1),
            ],
            notes.Select(note => (note.Pitch, note.StartInTimeSteps, note.LengthInTimeSteps))
        );
        var (normalNote, softNote) = (notes[0], notes[2]);
        Assert.True(softNote.VolumeFactor < normalNote.VolumeFactor);
    }

    [Theory]
    [InlineData(SineTrackWithNoteA4, HertzOfA4)]
    [InlineData(BrightInstrumentTrackWithNoteA7, HertzOfA7)]
    public void ANoteHasItsFrequency(string track, int expectedHertz)
    {
        var samples = RenderTrack(track);
        var wavesInFirstSecond = Enumerable.Range(0, Audio.SampleRate).Count(i => samples[i] <= 0 && samples[i + 1] > 0);
        Assert.InRange(wavesInFirstSecond, expectedHertz - 2, expectedHertz + 2);
    }

    [Theory]
    [InlineData("sine 1: A4")]
    [InlineData("sine 0.01: A4")]
    [InlineData(BrightInstrumentTrackWithNoteA7)]
    public void EachSoundGetsTheSameVolumeHoweverLoudItsTrackIs(string track)
    {
        // Waves of different forms have different maxima at the same volume.
        const float LowestMaximum = 0.1f,
            HighestMaximum = 0.25f;
        Assert.InRange(RenderTrack(track).Max(), LowestMaximum, HighestMaximum);
    }

    /// <summary>A sudden start would be heard as a click.</summary>
    [Theory]
    [InlineData(SineTrackWithNoteA4)]
    [InlineData(BrightInstrumentTrackWithNoteA7)]
    public void ANoteStartsSoftly(string track)
    {
        var samples = RenderTrack(track);
        const int SamplesAtStart = 30;
        var start = samples[..SamplesAtStart];
        Assert.InRange(start.Max(), 0, samples.Max() / 10);
    }

    private float[] RenderTrack(string track) =>
        SoundSynthesizer.RenderSound(
            new()
            {
                Step = 1,
                Reverb = 0,
                Tracks = [track],
            },
            _soundDefinitions.InstrumentsByName
        );

    [Theory]
    [InlineData("sine 1: H4", "'H4' is not a note")]
    [InlineData("tuba 1: C4", "no instrument 'tuba'")]
    [InlineData("sine 1: $lost", "no phrase 'lost'")]
    [InlineData("sine 1: C4 - - |", "bar 1 of the sine is not full")]
    [InlineData("sine 1: 3", "bar 1 has no chord")]
    [InlineData("sine 1: F#4", "not in C major")]
    [InlineData("bright 1: E5", "harsh")]
    [InlineData("sudden 1: C6", "clicks")]
    [InlineData("spike 1: C5", "so loud that others distort")]
    [InlineData("sine 0: C5", "silent")]
    public void TheContentCheckReportsEachErrorInARecipe(string track, string error) =>
        Assert.Contains(SoundChecks.FindErrorsInSound(new() { Tracks = [track] }, _soundDefinitions), found => found.Contains(error));

    /// <summary>A silent loop does not click where its end meets its start.</summary>
    [Fact]
    public void ASilentLoopIsReportedOnlyAsSilent()
    {
        var silentLoop = new SynthesizedSoundRecipe { Loop = true, Tracks = ["sine 0: C5"] };
        Assert.Equal(["the sound is silent"], SoundChecks.FindErrorsInSound(silentLoop, _soundDefinitions));
    }

    [Fact]
    public void TheEndOfALoopContinuesSmoothlyAtItsStart()
    {
        var loop = SoundSynthesizer.RenderSound(
            new()
            {
                Loop = true,
                Step = 0.5f,
                Tracks = ["sine 1: . A4"],
            },
            _soundDefinitions.InstrumentsByName
        );

        const int SamplesInOneSecond = Audio.SampleRate;
        Assert.Equal(SamplesInOneSecond, loop.Length);
        var (start, end) = (loop[..200], loop[^200..]);
        Assert.InRange(start.Max() / end.Max(), 0.9f, 1.1f);
        // The curve does not bend where the end meets the start.
        var (lastSlope, nextSlope) = (loop[^1] - loop[^2], loop[0] - loop[^1]);
        Assert.InRange(nextSlope - lastSlope, -0.001f, 0.001f);
    }

    private const int HertzOfHomeMusicInFirstFourSeconds = HertzOfA4,
        HertzOfHomeMusicAfterFourSeconds = HertzOfA5,
        HertzOfBoardMusic = HertzOfA3,
        HertzOfEventMusic = HertzOfA7;

    [Fact]
    public void MusicFadesOutAndLaterContinuesWhereItStopped()
    {
        var player = CreateMusicPlayer();
        Audio.HasDevice = true;
        Assert.Equal(HertzOfHomeMusicInFirstFourSeconds, PlayAndMeasureHertz(player, "home", seconds: 3), 20f);
        // The home music has faded out.
        Assert.Equal(HertzOfBoardMusic, PlayAndMeasureHertz(player, "board", seconds: 5), 20f);
        // The home music continues after its first 3 seconds, and its second note begins after 4.
        Assert.Equal(HertzOfHomeMusicAfterFourSeconds, PlayAndMeasureHertz(player, "home", seconds: 2), 20f);
    }

    [Fact]
    public void EventMusicStartsWhileTheBoardMusicFadesOut()
    {
        // There are only two music channels, so the event's music must use that of the silent home music.
        var player = CreateMusicPlayer();
        Audio.HasDevice = true;
        PlayAndMeasureHertz(player, "home", seconds: 3);
        // After these five seconds, the home music is silent.
        PlayAndMeasureHertz(player, "board", seconds: 5);
        // At first, the board's music is still louder than that of the event.
        Assert.Equal(HertzOfBoardMusic, PlayAndMeasureHertz(player, "event", seconds: 0.1f), 20f);
        Assert.Equal(HertzOfEventMusic, PlayAndMeasureHertz(player, "event", seconds: 2), 20f);
    }

    [Fact]
    public void NoMusicIsHeardWhileItIsMutedOrThereIsNoAudioDevice()
    {
        var player = CreateMusicPlayer();
        Assert.Equal(0, PlayAndMeasureHertz(player, "board", seconds: 1));
        Audio.HasDevice = true;
        Assert.Equal(HertzOfBoardMusic, PlayAndMeasureHertz(player, "board", seconds: 3), 20f);
        player.IsMuted = true;
        Assert.Equal(0, PlayAndMeasureHertz(player, "board", seconds: 1));
    }

    private MusicPlayer CreateMusicPlayer()
    {
        foreach (var (name, notes) in new[] { ("home", "A4 A5"), ("board", "A3"), ("event", "A7") })
            _soundDefinitions.SoundRecipesByName[name] = new()
            {
                Loop = true,
                Step = 4,
                Reverb = 0,
                Tracks = [$"sine 1: {notes}"],
            };
        return new MusicPlayer(new LoadedAudioClips(_soundDefinitions));
    }

    private static float PlayAndMeasureHertz(MusicPlayer player, string music, float seconds)
    {
        player.RequestedMusic = new() { Clip = music };
        var samplesOfATenth = new float[Audio.SampleRate / 10];
        for (var i = 0; i < seconds * 10; i++)
        {
            player.UpdateMusic(0.1f);
            Audio.MixSamples(samplesOfATenth);
        }
        return 10 * samplesOfATenth.Zip(samplesOfATenth.Skip(1)).Count(pair => pair is (< 0, >= 0));
    }
}
