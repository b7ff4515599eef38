using Microsoft.Win32.SafeHandles;

namespace Tidewarden.Engine;

/// <summary>A file on disk as a stream. Its handle outlives the stream, for those who go on reading parts of the file.</summary>
internal sealed class DiskFile(SafeFileHandle handle) : Stream
{
    public SafeFileHandle Handle => handle;

    public override bool CanRead => true;

    public override bool CanSeek => true;

    public override bool CanWrite => false;

    public override long Length { get; } = RandomAccess.GetLength(handle);

    public override long Position { get; set; }

    /// <summary>
    /// Others may delete the file while it is open, and whoever reads it goes on with the old content. A new file may take its place at
    /// once, as in a content build. Only Windows refuses that until the last reader has closed the old one.
    /// </summary>
    public static DiskFile Open(string path) => new(File.OpenHandle(path, share: FileShare.Read | FileShare.Delete));

    public override int Read(Span<byte> buffer)
    {
        int count = RandomAccess.Read(handle, buffer, Position);
        Position += count;
        return count;
    }

    public override int Read(byte[] buffer, int offset, int count) => Read(buffer.AsSpan(offset, count));

    public override long Seek(long offset, SeekOrigin origin) =>
        Position = offset + origin switch { SeekOrigin.Begin => 0, SeekOrigin.Current => Position, _ => Length };

    public override void Flush()
    {
    }

    public override void SetLength(long value) => throw new NotSupportedException();

    public override void Write(byte[] buffer, int offset, int count) => throw new NotSupportedException();
}
