using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>What takes longer to make than to read, kept for the next time under a name that tells all it was made from.</summary>
internal static class CacheFiles
{
    public static string NameOf(string source) => Convert.ToHexString(SHA1.HashData(Encoding.UTF8.GetBytes(source)));

    public static byte[]? Read(string folder, string name)
    {
        try
        {
            var path = Path.Combine(UserFolders.Cache, folder, name);
            return File.Exists(path) ? File.ReadAllBytes(path) : null;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    public static void Write(string folder, string name, byte[] bytes)
    {
        try
        {
            var path = Path.Combine(Directory.CreateDirectory(Path.Combine(UserFolders.Cache, folder)).FullName, name);
            var draft = $"{path}.{Environment.ProcessId}.{Environment.CurrentManagedThreadId}";
            File.WriteAllBytes(draft, bytes);
            File.Move(draft, path, overwrite: true);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // Without a cache the next start is merely slower.
        }
    }
}
