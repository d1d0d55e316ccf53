/*
 * Runs the documented lucky taps example in a headless game and checks that its debug option
 * changes the handler's state. The derived HeadlessGame supplies what the example needs: a content
 * copy with the example's files, its view classes, its content pack folder and its started
 * handlers. The extension property in the second namespace attaches the example's saved member to
 * a UserEntity without a change to that class.
 */
using System.Runtime.CompilerServices;

namespace Tests.LuckyTapsTests
{
    public sealed class FeatureExampleTests
    {
        [Fact]
        public void TheDebugOptionOfTheExampleChangesTheNumberOfTapsUntilTheGem()
        {
            using var game = new HeadlessGame();
            // C# prefers the instance method below to the extension method of the same name, so
            // this call also starts the example's handlers.
            game.StartAtLevel(9);
            var options = DebugOption.FindOptions(new LuckyTapsDebugOptions()).ToDictionary(option => option.Name);
            options[nameof(LuckyTapsDebugOptions.LuckyTapsUntilGem)].SetValue("3");
            options[nameof(LuckyTapsDebugOptions.ChangeLuckyTapsUntilGem)].Press();
            Assert.Equal(3, LuckyTapsHandler.TapsUntilGem);
        }
    }

    /// <summary>
    /// The game that the test of the example in docs/FEATURES.md starts. The example is compiled into the tests and not into the game, so its
    /// feature and its content are added here.
    /// </summary>
    public sealed class HeadlessGame : Workbench.HeadlessGame, IDisposable
    {
        private static readonly string ExampleFolder = Path.Combine(Assets.RootFolder, "docs", "lucky-taps");

        // Created before the constructor of the base class, which reads the content.
        private readonly ContentFolderCopy _content = CopyContentWithExample();

        public HeadlessGame()
        {
            ViewFactory.RegisterClassesForViews(typeof(LuckyTapsFeature).Assembly);
            LocalContentPackFolders = [ExampleFolder];
        }

        public void StartAtLevel(int playerLevel)
        {
            // Called by its class name, because this.StartAtLevel(playerLevel) would call this
            // method again without end.
            HeadlessGameTestExtensions.StartAtLevel(this, playerLevel);
            // The handlers take the running game's features and its player save, so they can only
            // start after the level has.
            new LuckyTapsFeature().StartHandlers(CurrentGame.Features!, GameRoot.PlayerSave);
        }

        /// <summary>
        /// The class lists IDisposable again, so a call through the interface also ends here and
        /// not in the hidden base method.
        /// </summary>
        public new void Dispose()
        {
            base.Dispose();
            _content.Dispose();
        }

        private static ContentFolderCopy CopyContentWithExample()
        {
            var copy = new ContentFolderCopy();
            var contentFolder = Path.Combine(ExampleFolder, "content");
            // Relative paths keep the subfolders: content/a/b.json is written to a/b.json in the
            // copy.
            foreach (var file in Directory.EnumerateFiles(contentFolder, "*", SearchOption.AllDirectories))
                copy.WriteFile(Path.GetRelativePath(contentFolder, file), File.ReadAllText(file));
            return copy;
        }
    }
}

namespace RibbonRoom
{
    internal static class LuckyTapsSave
    {
        /// <summary>
        /// The keys are weak and compared by reference, so an entry does not keep its user alive,
        /// and a newly loaded UserEntity starts with a new entry.
        /// </summary>
        private static readonly ConditionalWeakTable<UserEntity, LuckyTapsUserEntity> AddedMembers = [];

        extension(UserEntity user)
        {
            public int LuckyTapsUntilGem
            {
                // The first access creates the entry, so reading works for a user that has none
                // yet.
                get => AddedMembers.GetOrCreateValue(user).LuckyTapsUntilGem;
                set => AddedMembers.GetOrCreateValue(user).LuckyTapsUntilGem = value;
            }
        }
    }
}
