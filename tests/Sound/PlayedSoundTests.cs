/*
 * Plays the game through its screens and checks which sounds and music it asks for, and in two
 * tests what reaches Audio. ScreenTestBase provides the running Game and the helpers for tapping
 * and waiting. Tests that look at Audio itself set the static Audio.HasDevice before they restart
 * the game, and Dispose takes it back for the tests that follow. Those about silence, jingles or
 * the music switch first restart with the music muted.
 */
using Tests.ScreensTests;
using static Tests.ItemCodes;

namespace Tests.SoundTests;

public class PlayedSoundTests : ScreenTestBase
{
    [Fact]
    public void EachActionOfThePlayerPlaysItsSoundOnce()
    {
        RestartWithChangedSave(user => user.Level = 3);
        const string Lipstick = MakeupLevel3,
            Hairpin = HairLevel1,
            HairBow = HairLevel2,
            Spawner = "3,3",
            HairpinCell = "4,4",
            NoSound = "";
        // The board is laid out before the first action: two equal items to merge, a pair of which
        // one is in jelly, and one item for the inventory.
        Game.PutItem(Lipstick, 3, 4);
        Game.PutItem(Lipstick, 3, 5);
        Game.PutItem(HairBow, 2, 5);
        Game.PutItem($"{HairBow} jelly", 2, 4);
        Game.PutItem(Hairpin, 4, 4);

        AssertSoundsOfAction("BoardItemMerge_3", () => Game.Drag("3,4", "3,5"));
        AssertSoundsOfAction("BoardItemRemoveJelly", () => Game.Drag("2,5", "2,4"));
        // The first tap only selects the spawner, which is silent.
        AssertSoundsOfAction(NoSound, () => Game.Tap(Spawner));
        AssertSoundsOfAction("BoardItemSpawn", () => Game.Tap(Spawner));
        AssertSoundsOfAction(NoSound, () => Game.Tap(HairpinCell));
        AssertSoundsOfAction("ItemInInventory", () => Game.Drag(HairpinCell, "InventoryButton"));
        // Two clips are expected here, in this order. The steps after it depend on it too, as they
        // go on from the home screen.
        AssertSoundsOfAction("ButtonPress LoadingScreen", () => Game.Tap("HomeButton"));
        AssertSoundsOfAction("ButtonPress", () => Game.Tap("SettingsButtonController"));
        AssertSoundsOfAction("ButtonPress", () => Game.Tap("CopyButton"));
        AssertSoundsOfAction("ButtonPress", () => Game.Tap("SettingsPopup/CloseButton"));
    }

    [Fact]
    public void TheBoardAndTheHomeScreenHaveTheirOwnMusic()
    {
        // Fetched once and kept, so the same player has to serve both screens.
        var music = Game.GameRoot.SoundController.MusicPlayer;
        Assert.Equal("Gameplay", music.RequestedMusic?.Clip);
        Tap("HomeButton");
        Assert.Equal("Meta", music.RequestedMusic?.Clip);
        Tap("PlayButton");
        Assert.Equal("Gameplay", music.RequestedMusic?.Clip);
    }

    [Fact]
    public void TurningMusicOnInTheSettingsStartsTheMusicOfTheCurrentScreen()
    {
        RestartWithoutMusic();
        Game.RunFor(1);
        Assert.Null(Game.GameRoot.SoundController.MusicPlayer.RequestedMusic);
        PopupManager.Open<SettingsPopup>(popup => popup.Initialize());
        Game.RunFor(1);
        Tap("MusicSwitch");
        Assert.Equal("Gameplay", Game.GameRoot.SoundController.MusicPlayer.RequestedMusic?.Clip);
    }

    [Fact]
    public void SoundEffectsReachTheAudioDevice()
    {
        Audio.HasDevice = true;
        RestartWithoutMusic();
        MixFiveSeconds(); // Skips the rest of the sounds that the start of the game has played.
        // Proves the silence first, so that the samples found after the button press can only be
        // its sound.
        Assert.DoesNotContain(MixFiveSeconds(), sample => sample != 0);
        SoundEffects.PlaySoundOfButtonPress();
        Assert.Contains(MixFiveSeconds(), sample => sample != 0);

        static float[] MixFiveSeconds()
        {
            var samples = new float[5 * Audio.SampleRate];
            Audio.MixSamples(samples);
            return samples;
        }
    }

    [Fact]
    public void AJinglePlaysAtItsFullVolumeEvenIfThePreviousOneIsFadingOut()
    {
        const SoundController.Sounds LevelUpJingle = SoundController.Sounds.LevelEndLoop;
        Audio.HasDevice = true;
        RestartWithoutMusic();
        var controller = Game.GameRoot.SoundController;
        var jingle = controller.SoundConfig.FindSoundOrMusic(LevelUpJingle)!;
        controller.PlayMusic(LevelUpJingle);
        // Although it is started with PlayMusic, this clip has to arrive on the jingle channel.
        Assert.Equal(jingle.Clip, Audio.JingleChannel.Clip?.Name);
        Assert.Equal(jingle.Volume, Audio.JingleChannel.Volume);

        // The next jingle starts first during the fade-out of the stopped one, and then after it.
        foreach (var secondsBetween in new[] { 0, 1 })
        {
            controller.StopJingle();
            Game.RunFor(secondsBetween);
            controller.PlayMusic(LevelUpJingle);
            // Gives a fade left over from StopJingle time to do its harm: if it still ran, the
            // volume would have sunk by now.
            Game.RunFor(1);
            Assert.Equal(jingle.Volume, Audio.JingleChannel.Volume);
        }
    }

    public override void Dispose()
    {
        Audio.HasDevice = false;
        base.Dispose();
    }

    private void RestartWithoutMusic()
    {
        // The setting is saved before the restart, so that the new game begins with its music
        // muted.
        Game.GameRoot.PlayerSave.Settings.IsMusicMuted = true;
        Game.User.SavePlayerData();
        Game.Restart();
    }

    private void AssertSoundsOfAction(string expectedSounds, Action action)
    {
        // Throws away what was played before the action, such as the sounds of the start.
        Game.GetSoundsSinceLastCall();
        action();
        // Sounds that come late, while the action is still being carried out, are counted as well.
        WaitUntilIdle();
        // An action may also complete a task, whose sound is left out.
        Assert.Equal(expectedSounds, string.Join(' ', Game.GetSoundsSinceLastCall().Where(clip => clip != "TaskGoReady")));
    }
}
