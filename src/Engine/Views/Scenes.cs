namespace Engine;

/// <summary>A scene is a view at the top of the tree. Loading one destroys all else there that is not persistent.</summary>
public static class Scenes
{
    public static Node Load(string view)
    {
        foreach (var node in Node.Root.Children.Where(node => !node.SurvivesSceneChange).ToArray())
            node.Destroy();
        return Views.Create(view);
    }

    /// <summary>In the next frame, so that the caller, who usually goes with the old scene, can finish its own.</summary>
    public static async Task<Node> LoadNextFrame(string view)
    {
        await Async.WaitForNextFrame();
        return Load(view);
    }
}
