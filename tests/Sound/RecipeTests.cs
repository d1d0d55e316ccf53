/*
 * Follows a sound from its written recipe to the output: notation is read into notes, notes are
 * rendered into samples, and a player mixes finished tunes. The instruments in _book are simple
 * enough to predict the result, and pitch is measured by counting where the wave rises through
 * zero. Playback depends on the static Audio.HasDevice, which some tests switch on and Dispose
 * switches off.
 */
namespace Tests.SoundTests;

public sealed class RecipeTests : IDisposable
{
    private readonly HeadlessEngine _bench = new();

    /// <summary>
    /// Sudden has no attack and spike has a partial that ends in 0.001, and the check of recipes
    /// must object to both. No recipe is stored at first; a test adds those it needs.
    /// </summary>
    private readonly SoundLibrary _book = new(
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
        _bench.Dispose();
    }

    [Fact]
    public void EffectsAreAtHandAndATuneOnceItIsAskedFor()
    {
        const string Place = "events/10100/tune";
        var bank = new SoundBank(SoundLibrary.Load());
        Audio.HasDevice = true;
        bank.LoadEffects();
        Assert.NotNull(bank.FindOrLoadClip("ButtonPress"));
        foreach (var tune in new[] { Place, "Gameplay" })
        {
            // The first request answers null and starts the loading, so the test asks again until
            // the clip is there, for 30 seconds at most.
            Assert.Null(bank.FindOrLoadClip(tune));
            Assert.True(SpinWait.SpinUntil(() => bank.FindOrLoadClip(tune) != null, 30_000));
        }
        Assert.Null(bank.FindOrLoadClip("events/10100/nothing"));
        Assert.Null(bank.FindOrLoadClip("events/10100/nothing"));
    }

    [Fact]
    public void PhrasesChordsAndHoldsBecomeNotes()
    {
        // Two steps make a bar. In bar 1, 1+2 takes both tones of C, 48 and 64, and the dash
        // stretches them to length 2. Bar 2 is shared by F and G, one step each, so the phrase
        // played twice gives their second tones: 69 at step 2 and 71 at step 3. Bar 3 adds no
        // note.
        var notes = new NotationReader(
            new SoundRecipe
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
                Tracks = ["sine 1: 1+2 - | $up*2 | . -"],
            }
        ).Notes;

        Assert.Equal([(48, 0, 2), (64, 0, 2), (69, 2, 1), (71, 3, 1)], notes.Select(note => (note.Pitch, note.Start, note.Length)));
        Assert.True(notes[2].Gain < notes[0].Gain);
    }

    [Theory]
    [InlineData("sine 1: A4", 440)]
    [InlineData("bright 0.01: A7", 3520)] // Its upper partial lies beyond what samples can carry, and must not fold back.
    public void ANoteHasItsPitchAndTheCommonLoudness(string track, int hertz)
    {
        var samples = Synthesizer.Render(
            new()
            {
                Step = 1,
                Reverb = 0,
                Tracks = [track],
            },
            _book.Instruments
        );

        // One rise is one wave, so the count over a second is the pitch in hertz. The last step
        // reads samples[SampleRate], so the rendering must outlast that second.
        var rises = Enumerable.Range(0, Audio.SampleRate).Count(i => samples[i] <= 0 && samples[i + 1] > 0);
        Assert.InRange(rises, hertz - 2, hertz + 2);
        Assert.InRange(samples.Max(), 0.1f, 0.25f);
        // It swells, or one would hear a click.
        Assert.InRange(samples[..30].Max(), 0, samples.Max() / 10);
    }

    /// <summary>
    /// One message with the expected words is enough; others may come with it. The recipe sets
    /// nothing but its track, so the rest comes from defaults: without a harmony, for example, the
    /// tone number 3 has no chord to refer to.
    /// </summary>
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
    public void TheCheckNamesABadRecipe(string track, string fault) =>
        Assert.Contains(SoundChecks.FindErrors(new() { Tracks = [track] }, _book), found => found.Contains(fault));

    [Fact]
    public void ALoopSoundsAsIfItWerePlayedOn()
    {
        var once = Synthesizer.Render(
            new()
            {
                Loop = true,
                Step = 0.5f,
                Tracks = ["sine 1: . A4"],
            },
            _book.Instruments
        );

        Assert.Equal(Audio.SampleRate, once.Length);
        // The loop opens with a pause, so what sounds there is the end of A4 carried over from the
        // last samples, at nearly the same strength.
        Assert.InRange(once[..200].Max() / once[^200..].Max(), 0.9f, 1.1f);
        // This is the slope into the first sample minus the slope before it. Near zero, the wave
        // does not bend at the seam.
        Assert.InRange(once[0] - 2 * once[^1] + once[^2], -0.001f, 0.001f);
    }

    [Fact]
    public void ATuneFadesOutAndLaterGoesOnWhereItWas()
    {
        _book.Recipes["home"] = new()
        {
            Loop = true,
            Step = 4,
            Reverb = 0,
            Tracks = ["sine 1: A4 A5"],
        };
        _book.Recipes["board"] = new()
        {
            Loop = true,
            Step = 4,
            Reverb = 0,
            Tracks = ["sine 1: A3"],
        };
        _book.Recipes["event"] = new()
        {
            Loop = true,
            Step = 4,
            Reverb = 0,
            Tracks = ["sine 1: A7"],
        };
        var bank = new SoundBank(_book);
        var player = new MusicPlayer(bank) { RequestedMusic = new() { Clip = "home" } };
        Assert.Equal(0, HertzAfter(1));

        Audio.HasDevice = true;
        Assert.Equal(440, HertzAfter(3), 20f);
        player.RequestedMusic = new() { Clip = "board" };
        Assert.Equal(220, HertzAfter(5), 20f);
        player.RequestedMusic = new() { Clip = "home" };
        // Home had played for 3 seconds before it was replaced, so two more lead past its change
        // to A5 at 4 seconds. A restart would give 440 here.
        Assert.Equal(880, HertzAfter(2), 20f);
        player.RequestedMusic = new() { Clip = "board" };
        HertzAfter(5);
        // None breaks off: the third takes the place of the one that is silent by now.
        player.RequestedMusic = new() { Clip = "event" };
        Assert.Equal(220, HertzAfter(0.1f), 20f);
        Assert.Equal(3520, HertzAfter(2), 20f);
        player.IsMuted = true;
        Assert.Equal(0, HertzAfter(1));

        // Moves the player and the mixer on in steps of a tenth of a second and measures only the
        // last one. 44 rises in it give 440 hertz, so results are multiples of 10 and need some
        // tolerance.
        float HertzAfter(float seconds)
        {
            var tenth = new float[Audio.SampleRate / 10];
            for (var i = 0; i < seconds * 10; i++)
            {
                player.Update(0.1f);
                Audio.MixSamples(tenth);
            }
            return 10 * tenth.Zip(tenth.Skip(1)).Count(pair => pair is (< 0, >= 0));
        }
    }
}
